import { cpSync, existsSync, rmSync } from 'node:fs';
import { exitWithError, runStep } from './commands';
import { patchWorkerForFullStorage } from './full-device';
import { writeIconFonts } from './icon-fonts';
import { copyPdfWorker } from './pdf-worker';
import { moveSourceMaps, writeServiceWorkerConfig } from './plain-build';
import { rebundleScripts } from './rebundle';

/** The app would set up one copy of Ionic's core, while its buttons come from the other. */
function refuseSecondCore(): void {
  if (existsSync('node_modules/@ionic/angular/node_modules/@ionic/core'))
    exitWithError(
      'There are two copies of @ionic/core. Give it the version in package.json that @ionic/angular asks for.',
    );
}

async function compile(name: string, configuration: string, ...options: string[]): Promise<void> {
  refuseSecondCore();
  await writeIconFonts();
  copyPdfWorker();
  // The compiler would group its pieces in its own way, before `rebundleScripts` can.
  process.env['NG_BUILD_OPTIMIZE_CHUNKS'] = '0';
  await runStep(name, 'ng', 'build', `--configuration=${configuration}`, ...options);
  // Others, such as the benchmark's empty app, are built as usual.
  delete process.env['NG_BUILD_OPTIMIZE_CHUNKS'];
}

const listFiles = (outputPath: string, workerConfig: string) =>
  runStep('List of files for the service worker', 'ngsw-config', `${outputPath}/browser`, workerConfig);

async function finish(outputPath: string): Promise<void> {
  if (!patchWorkerForFullStorage(outputPath))
    exitWithError('The service worker no longer has the code that `patchWorkerForFullStorage` replaces.');
  await rebundleScripts(outputPath);
  await listFiles(outputPath, 'ngsw-config.json');
}

async function finishPlain(outputPath: string): Promise<void> {
  moveSourceMaps(outputPath);
  // On the day that this build is for, the app has to ship without the mend if need be.
  patchWorkerForFullStorage(outputPath);
  await listFiles(outputPath, writeServiceWorkerConfig(outputPath));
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
