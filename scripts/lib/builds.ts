import { cpSync, existsSync, rmSync } from 'node:fs';
import { exitWithError, runStep } from './commands';
import { writeIconFonts } from './icon-fonts';
import { patchWorkerForFullStorage } from './patch-service-worker';
import { copyPdfWorker } from './pdf-worker';
import { moveSourceMaps, writeServiceWorkerConfig } from './plain-build';
import { rebundleScripts } from './rebundle';

/**
 * Stops the build if Ionic's core is installed twice. The app would initialise one copy, while its buttons use the
 * other.
 */
function ensureSingleIonicCore(): void {
  if (existsSync('node_modules/@ionic/angular/node_modules/@ionic/core'))
    exitWithError(
      'There are two copies of @ionic/core. Give it the version in package.json that @ionic/angular asks for.',
    );
}

async function compile(name: string, configuration: string, ...options: string[]): Promise<void> {
  ensureSingleIonicCore();
  await writeIconFonts();
  copyPdfWorker();
  // Turns off the compiler's own grouping of chunks, because `rebundleScripts` groups them.
  process.env['NG_BUILD_OPTIMIZE_CHUNKS'] = '0';
  await runStep(name, 'ng', 'build', `--configuration=${configuration}`, ...options);
  // Other builds, such as the benchmark's empty app, keep the default.
  delete process.env['NG_BUILD_OPTIMIZE_CHUNKS'];
}

const writeWorkerManifest = (outputPath: string, workerConfig: string) =>
  runStep('List of files for the service worker', 'ngsw-config', `${outputPath}/browser`, workerConfig);

async function finishBuild(outputPath: string): Promise<void> {
  if (!patchWorkerForFullStorage(outputPath))
    exitWithError('The service worker no longer has the code that `patchWorkerForFullStorage` replaces.');
  await rebundleScripts(outputPath);
  await writeWorkerManifest(outputPath, 'ngsw-config.json');
}

async function finishPlainBuild(outputPath: string): Promise<void> {
  moveSourceMaps(outputPath);
  // A plain build is for emergencies, so it ships even if the service worker can't be patched.
  patchWorkerForFullStorage(outputPath);
  await writeWorkerManifest(outputPath, writeServiceWorkerConfig(outputPath));
}

/** Set `plain` to ship the compiler's own files, in case `rebundleScripts` can't process them. */
export async function buildApp({ plain = false } = {}): Promise<void> {
  await compile('Build', 'production', ...(plain ? [] : ['--stats-json']));
  await (plain ? finishPlainBuild : finishBuild)('dist/app');
}

/**
 * Builds the optimised app with the sandbox's built-in settings. Also writes a plain build to `dist/plain`, for an
 * end-to-end test.
 */
export async function buildPreview(): Promise<void> {
  await compile('Optimised build', 'production,sandbox', '--stats-json');
  rmSync('dist/plain', { recursive: true, force: true });
  cpSync('dist/preview/browser', 'dist/plain/browser', { recursive: true });
  await Promise.all([finishBuild('dist/preview'), finishPlainBuild('dist/plain')]);
}
