/** "04:05" for 245: seconds divide into minutes just as minutes do into hours. The first number does not wrap. */
export function clockText(count: number): string {
  return [Math.floor(count / 60), count % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
