/**
 * Where data is visible: on one page, in the layout around all pages, or as a count in the tab's title and on the app's
 * icon. The count is visible even while the page is hidden.
 */
export type SeenIn = 'page' | 'layout' | 'badge';
