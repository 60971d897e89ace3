/** Many keyboards type digits of their own, which only people take for the same. */
export function latinDigits(text: string): string {
  // Each script's ten stand in a row, from a code that ends in 0 or, in India, in 6.
  return text.replace(/(?![\u{10000}-\u{10ffff}])\p{Nd}/gu, (digit) => {
    const code = digit.charCodeAt(0);
    return String((code - (code >= 0x0966 && code <= 0x0def ? 6 : 0)) & 15);
  });
}
