import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';
import { exitWithError, runCommand } from './commands';

/** Chromium without a window, as Debian packs it. Tests take a third less of the processor in it. */
const SHELL = 'chromium-headless-shell';
const WHOLE = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/**
 * What the browser draws texts with, Arabic ones too. They are named, since it is installed without what Debian
 * recommends for it, which is a hundred packages more, such as those for printing.
 */
const FONTS = ['fonts-liberation', 'fonts-dejavu-core'];
/** Pictures show emoji, too. */
const PICTURE_FONTS = [...FONTS, 'fonts-noto-color-emoji'];

interface Wanted {
  /** As people use it, where times are taken or pictures made. */
  whole?: boolean;
}

function findOnPath(names: string[]): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find((path) => existsSync(path));
}

export function findChromium({ whole }: Wanted = {}): string | undefined {
  const found = findOnPath(whole ? WHOLE : [SHELL, ...WHOLE]);
  return process.env['CHROME_BIN'] || (found ?? [chromium.executablePath()].find((path) => existsSync(path)));
}

async function install(name: string, fonts: string[]): Promise<void> {
  const system = existsSync('/etc/os-release') ? readFileSync('/etc/os-release', 'utf8') : '';
  if (process.getuid?.() !== 0 || !/^ID=debian$/m.test(system)) return;
  console.log(`Installing ${name}…`);
  const command = `apt-get install -y -qq --no-install-recommends ${[name, ...fonts].join(' ')}`;
  await runCommand('sh', '-c', `apt-get update -qq && DEBIAN_FRONTEND=noninteractive ${command}`);
}

/** Finds or installs Chromium, and names it in CHROME_BIN for every tool started afterwards. */
export async function ensureChromium(wanted: Wanted = {}): Promise<string> {
  if (!process.env['CHROME_BIN']) {
    if (!wanted.whole && !findOnPath([SHELL])) await install(SHELL, FONTS);
    if (!findChromium(wanted)) await install('chromium', PICTURE_FONTS);
    if (!findChromium(wanted)) await runCommand('playwright', 'install', '--no-shell', 'chromium');
  }
  const path = findChromium(wanted);
  if (!path || !existsSync(path))
    exitWithError('No browser found: install Chromium or Chrome, and set CHROME_BIN to its path.');
  process.env['CHROME_BIN'] = path;
  return path;
}
