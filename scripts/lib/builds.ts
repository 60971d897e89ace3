import { cpSync, existsSync, rmSync } from 'node:fs';
import { fail, step } from './commands';
import { letFullDevicesOpen } from './full-device';
import { writeIconFonts } from './icon-fonts';
import { copyPdfWorker } from './pdf-worker';
import { setMapsAside, writeWorkerConfig } from './plain-files';
import { regroupScripts } from './regroup';

/** The app would set up one copy of Ionic's core, while its buttons come from the other. */
function refuseSecondCore(): void {
  if (existsSync('node_modules/@ionic/angular/node_modules/@ionic/core'))
    fail('There are two copies of @ionic/core. Give it the version in package.json that @ionic/angular asks for.');
}

async function compile(name: string, configuration: string, ...options: string[]): Promise<void> {
  refuseSecondCore();
  await writeIconFonts();
  copyPdfWorker();
  // The compiler would group its pieces in its own way, before `regroupScripts` can.
  process.env['NG_BUILD_OPTIMIZE_CHUNKS'] = '0';
  await step(name, 'ng', 'build', `--configuration=${configuration}`, ...options);
  // Others, such as the benchmark's empty shell, are built as usual.
  delete process.env['NG_BUILD_OPTIMIZE_CHUNKS'];
}

const listFiles = (outputPath: string, workerConfig: string) =>
  step('List of files for the service worker', 'ngsw-config', `${outputPath}/browser`, workerConfig);

async function finish(outputPath: string): Promise<void> {
  if (!letFullDevicesOpen(outputPath)) fail('The service worker no longer has the place that `full-device.ts` mends.');
  await regroupScripts(outputPath);
  await listFiles(outputPath, 'ngsw-config.json');
}

async function finishPlain(outputPath: string): Promise<void> {
  setMapsAside(outputPath);
  // On the day that this build is for, the app has to ship without the mend if need be.
  letFullDevicesOpen(outputPath);
  await listFiles(outputPath, writeWorkerConfig(outputPath));
}

/** The plain one ships the compiler's own files, for a day on which the second bundling cannot take them. */
export async function buildApp({ plain = false } = {}): Promise<void> {
  await compile('Build', 'production', ...(plain ? [] : ['--stats-json']));
  await (plain ? finishPlain : finish)('dist/app');
}

/** The same optimised code, with the sandbox's built-in settings. `dist/plain` keeps a plain build of it, for a journey. */
export async function buildPreview(): Promise<void> {
  await compile('Optimised build', 'production,sandbox', '--stats-json');
  rmSync('dist/plain', { recursive: true, force: true });
  cpSync('dist/preview/browser', 'dist/plain/browser', { recursive: true });
  await Promise.all([finish('dist/preview'), finishPlain('dist/plain')]);
}
