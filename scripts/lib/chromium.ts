import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';
import { fail, succeeds } from './commands';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

export function findChromium(): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  const onPath = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...onPath, chromium.executablePath()].find((path) => existsSync(path));
}

async function installChromium(): Promise<string | undefined> {
  console.log('Installing Chromium…');
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    await succeeds('sh', '-c', 'apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq chromium');
  }
  if (!findChromium()) await succeeds('playwright', 'install', '--no-shell', 'chromium');
  return findChromium();
}

/** Finds or installs Chromium, and names it in CHROME_BIN for every tool started afterwards. */
export async function ensureChromium(): Promise<string> {
  const path = process.env['CHROME_BIN'] || (findChromium() ?? (await installChromium()));
  if (!path || !existsSync(path)) fail('No browser found: install Chromium or Chrome, and set CHROME_BIN to its path.');
  process.env['CHROME_BIN'] = path;
  return path;
}
