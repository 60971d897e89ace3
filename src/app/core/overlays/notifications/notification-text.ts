/**
 * Returns the title and the lines of a server notification as plain text. The markup is only parsed, and never inserted
 * into the page.
 */
export function convertHtmlNotificationToObject(html: string): { title?: string; message: string[] } {
  const parsed = new DOMParser().parseFromString(html, 'text/html');
  return {
    title: parsed.querySelector('h2')?.textContent.trim(),
    message: Array.from(parsed.querySelectorAll('p'), (line) => line.textContent.trim()),
  };
}
