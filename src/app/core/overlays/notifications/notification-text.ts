/**
 * Returns the plain title and lines of a server notification. The markup is only parsed, and never inserted into the
 * page.
 */
export function convertHtmlNotificationToObject(html: string): { title?: string; message: string[] } {
  const parsed = new DOMParser().parseFromString(html, 'text/html');
  return {
    title: parsed.querySelector('h2')?.textContent.trim(),
    message: Array.from(parsed.querySelectorAll('p'), (line) => line.textContent.trim()),
  };
}
