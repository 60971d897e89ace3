import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';
import { exitWithError, runCommand } from './commands';

/** The Debian package of headless Chromium. Tests use a third less CPU time with it than with the full browser. */
const HEADLESS_SHELL = 'chromium-headless-shell';
const FULL_BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/**
 * The fonts that the browser needs, including Arabic. They must be listed here, because Chromium is installed without
 * the packages that Debian recommends for it: about a hundred, such as for printing.
 */
const FONTS = ['fonts-liberation', 'fonts-dejavu-core'];
/** The fonts for the full browser. They include emoji, which the screenshots contain. */
const FULL_BROWSER_FONTS = [...FONTS, 'fonts-noto-color-emoji'];

interface ChromiumOptions {
  /** Excludes the headless shell. Set for benchmarks and screenshots, which need the browser that people use. */
  fullBrowser?: boolean;
}

function findOnPath(names: string[]): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find((path) => existsSync(path));
}

export function findChromium({ fullBrowser }: ChromiumOptions = {}): string | undefined {
  const installedPath = findOnPath(fullBrowser ? FULL_BROWSERS : [HEADLESS_SHELL, ...FULL_BROWSERS]);
  return process.env['CHROME_BIN'] || (installedPath ?? [chromium.executablePath()].find((path) => existsSync(path)));
}

async function install(name: string, fonts: string[]): Promise<void> {
  const system = existsSync('/etc/os-release') ? readFileSync('/etc/os-release', 'utf8') : '';
  if (process.getuid?.() !== 0 || !/^ID=debian$/m.test(system)) return;
  console.log(`Installing ${name}…`);
  const command = `apt-get install -y -qq --no-install-recommends ${[name, ...fonts].join(' ')}`;
  await runCommand('sh', '-c', `apt-get update -qq && DEBIAN_FRONTEND=noninteractive ${command}`);
}

/** Finds or installs Chromium, and sets CHROME_BIN to its path for all tools that are started afterwards. */
export async function ensureChromium(options: ChromiumOptions = {}): Promise<string> {
  if (!process.env['CHROME_BIN']) {
    if (!options.fullBrowser && !findOnPath([HEADLESS_SHELL])) await install(HEADLESS_SHELL, FONTS);
    if (!findChromium(options)) await install('chromium', FULL_BROWSER_FONTS);
    if (!findChromium(options)) await runCommand('playwright', 'install', '--no-shell', 'chromium');
  }
  const path = findChromium(options);
  if (!path || !existsSync(path))
    exitWithError('No browser found: install Chromium or Chrome, and set CHROME_BIN to its path.');
  process.env['CHROME_BIN'] = path;
  return path;
}
