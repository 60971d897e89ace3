import { step } from './commands';
import { writeIconFonts } from './icon-fonts';
import { regroupScripts } from './regroup';

async function build(name: string, configuration: string, outputPath: string): Promise<void> {
  await writeIconFonts();
  await step(name, 'ng', 'build', `--configuration=${configuration}`, '--stats-json');
  await regroupScripts(outputPath);
  await step('List of files for the service worker', 'ngsw-config', `${outputPath}/browser`, 'ngsw-config.json');
}

export const buildApp = () => build('Build', 'production', 'dist/app');

/** The same optimised code, with the sandbox's built-in settings. */
export const buildPreview = () => build('Optimised build', 'production,sandbox', 'dist/preview');
