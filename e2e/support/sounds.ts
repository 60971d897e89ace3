import type { Page } from '@playwright/test';

/** Records each sound that the app starts or stops ("play incoming-call"). Call it before the visit. */
export async function recordSounds(page: Page): Promise<string[]> {
  const sounds: string[] = [];
  await page.exposeFunction('noteSound', (verb: string, src: string) => {
    sounds.push(`${verb} ${/([\w-]+)\.mp3/.exec(src)?.[1] ?? src}`);
  });
  await page.addInitScript(`
    HTMLAudioElement.prototype.play = function () { return noteSound('play', this.src); };
    HTMLAudioElement.prototype.pause = function () { noteSound('stop', this.src); };
  `);
  return sounds;
}
