const EMPTY_LINES = /<\/?(?:p|div|span|br)\b[^<>]*>|&nbsp;|\s/gi;

/**
 * Whether markup shows nothing, such as the empty paragraph that remains when the user deletes all text in an editor.
 */
export function isBlankMarkup(html: string | null | undefined): boolean {
  return (html ?? '').replace(EMPTY_LINES, '') === '';
}
