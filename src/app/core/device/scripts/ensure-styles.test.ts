import { afterEach, expect, test, vi } from 'vitest';
import { ensureStyles } from './ensure-styles';

const FONT_FACE = '@font-face { font-family: "Material Icons"; src: url("https://localhost:1/icons.woff2") }';

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('a failed icon font is retried once, even if the browser fires no `loadingerror`', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const fetched = vi.spyOn(window, 'fetch').mockImplementation(() => Promise.resolve(new Response()));
  const href = URL.createObjectURL(new Blob([FONT_FACE], { type: 'text/css' }));
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
  const isLoaded = new Promise((loaded) => link.addEventListener('load', loaded));
  document.head.prepend(link);
  await isLoaded;
  document.fonts.addEventListener('loadingerror', (event) => event.stopImmediatePropagation());
  await ensureStyles();

  const isDone = new Promise((done) => document.fonts.addEventListener('loadingdone', done, { once: true }));
  await expect(document.fonts.load('1em "Material Icons"')).rejects.toThrow();
  await isDone;
  // Another font finishes loading before the retry, which must not cause a second retry.
  document.fonts.dispatchEvent(new Event('loadingdone'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetched.mock.calls).toEqual([[href, expect.anything()]]);
  document.head.querySelectorAll(`link[href^="${href}"]`).forEach((copy) => copy.remove());
});
