export function escapeMarkup(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

/** Returns a page that simulates a third party's page. `body` is HTML, so escape any plain text in it. */
export function outsidePage(title: string, body = ''): string {
  return `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>${escapeMarkup(title)}</title>
  <link rel="icon" href="data:," />
  <style>
    body { display: grid; place-items: center; min-height: 100vh; margin: 0; background: #14162b; color: #fff; font: 16px/1.5 system-ui, sans-serif; }
    main { display: grid; gap: 12px; max-width: 420px; padding: 24px; text-align: center; }
    h1, p { margin: 0; }
    a, button { padding: 12px 20px; border: 0; border-radius: 8px; background: #fff; color: #14162b; font: inherit; font-weight: 600; text-decoration: none; }
  </style>
  <main><h1>${escapeMarkup(title)}</h1>${body}</main>
</html>`;
}
