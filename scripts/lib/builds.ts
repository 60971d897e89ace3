import { existsSync } from 'node:fs';
import { fail, step } from './commands';
import { writeIconFonts } from './icon-fonts';
import { copyPdfWorker } from './pdf-worker';
import { regroupScripts } from './regroup';

/** The app would set up one copy of Ionic's core, while its buttons come from the other. */
function refuseSecondCore(): void {
  if (existsSync('node_modules/@ionic/angular/node_modules/@ionic/core'))
    fail('There are two copies of @ionic/core. Give it the version in package.json that @ionic/angular asks for.');
}

async function build(name: string, configuration: string, outputPath: string): Promise<void> {
  refuseSecondCore();
  await writeIconFonts();
  copyPdfWorker();
  // The compiler would group its pieces in its own way, before `regroupScripts` can.
  process.env['NG_BUILD_OPTIMIZE_CHUNKS'] = '0';
  await step(name, 'ng', 'build', `--configuration=${configuration}`, '--stats-json');
  // Others, such as the benchmark's empty shell, are built as usual.
  delete process.env['NG_BUILD_OPTIMIZE_CHUNKS'];
  await regroupScripts(outputPath);
  await step('List of files for the service worker', 'ngsw-config', `${outputPath}/browser`, 'ngsw-config.json');
}

export const buildApp = () => build('Build', 'production', 'dist/app');

/** The same optimised code, with the sandbox's built-in settings. */
export const buildPreview = () => build('Optimised build', 'production,sandbox', 'dist/preview');
