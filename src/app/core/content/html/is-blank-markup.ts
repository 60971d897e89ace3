const EMPTY_LINES = /<\/?(?:p|div|span|br)\b[^<>]*>|&nbsp;|\s/gi;

/** Whether markup shows nothing. An editor that was emptied may leave an empty paragraph. */
export function isBlankMarkup(html: string | null | undefined): boolean {
  return (html ?? '').replace(EMPTY_LINES, '') === '';
}
