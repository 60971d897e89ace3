import { step } from './commands';
import { addPreloading } from './preload';

async function build(name: string, configuration: string, outputPath: string): Promise<void> {
  await step(name, 'ng', 'build', `--configuration=${configuration}`, '--stats-json');
  addPreloading(outputPath);
}

export const buildApp = () => build('Build', 'production', 'dist/app');

/** The same optimised code, with the sandbox's built-in settings. */
export const buildPreview = () => build('Optimised build', 'production,sandbox', 'dist/preview');
