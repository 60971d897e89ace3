/** Converts the digits of other scripts, which many keyboards type, to 0–9. */
export function latinDigits(text: string): string {
  // Each script's digits have consecutive code points. The first one ends with the hexadecimal digit 0 or, in Indic
  // scripts, 6.
  return text.replace(/(?![\u{10000}-\u{10ffff}])\p{Nd}/gu, (digit) => {
    const code = digit.charCodeAt(0);
    return String((code - (code >= 0x0966 && code <= 0x0def ? 6 : 0)) & 15);
  });
}
