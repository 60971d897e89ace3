/**
 * Where something is seen: on one page, around every page, or counted in the tab's title and on the app's icon, which
 * are there while the page is hidden, too.
 */
export type SeenIn = 'page' | 'frame' | 'badge';
