import { step } from './commands';
import { writeIconFonts } from './icon-fonts';
import { regroupScripts } from './regroup';

async function build(name: string, configuration: string, outputPath: string): Promise<void> {
  await writeIconFonts();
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
