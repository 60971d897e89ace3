/** Returns the text if it is a valid CSS colour. */
export function cssColor(text: string | null | undefined): string | undefined {
  return text && CSS.supports('color', text) ? text : undefined;
}
