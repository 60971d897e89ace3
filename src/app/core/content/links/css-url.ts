/** Returns an image's URL as an escaped CSS value, or `none` without a URL. */
export function cssUrl(imageUrl: string | null | undefined): string {
  if (!imageUrl) return 'none';
  return `url("${imageUrl.replace(/["\\\n\r\f<]/g, (character) => `\\${character.charCodeAt(0).toString(16)} `)}")`;
}
