/** Somebody's free text if it is a colour, else nothing. */
export function cssColor(text: string | null | undefined): string | undefined {
  return text && CSS.supports('color', text) ? text : undefined;
}
