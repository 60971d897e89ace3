/**
 * Formats seconds as minutes and seconds, or minutes as hours and minutes: "04:05" for 245. The first number may exceed
 * 59.
 */
export function clockText(count: number): string {
  return [Math.floor(count / 60), count % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
