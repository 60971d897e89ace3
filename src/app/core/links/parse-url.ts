/** The URL as the browser would read it on this page; nothing for a text that is no URL. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text, document.baseURI);
  } catch {
    return undefined;
  }
}
