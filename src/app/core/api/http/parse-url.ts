/** Resolves a URL as the browser would on this page. `undefined` if the URL is invalid. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text, document.baseURI);
  } catch {
    return undefined;
  }
}
