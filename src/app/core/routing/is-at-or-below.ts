/** Whether a router URL is `base` or lies below it: "/stream/12" is not below "/stream/1". */
export function isAtOrBelow(url: string, base: string): boolean {
  return url.startsWith(base) && /^(?:$|[/?#])/.test(url.slice(base.length));
}
