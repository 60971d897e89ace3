import { mkdirSync, writeFileSync } from 'node:fs';
import { tryStep } from './commands';

const layers = (...sources: string[]) => tryStep('Layers', 'depcruise', '--output-type=err-long', ...sources);
const texts = () => tryStep('Texts', 'tsx', 'scripts/check-texts.ts');
const toolingTypes = () => tryStep('Types of the tooling', 'tsc', '--project', 'tsconfig.node.json');
const appTypes = (project: string) =>
  tryStep('Types of the app and its templates', 'ngc', '--project', project, '--noEmit');

/** Runs all checks that don't need the running app. */
export const checkAll = () =>
  Promise.all([
    tryStep('Formatting', 'prettier', '--check', '--log-level=warn', '.'),
    tryStep('Lint', 'eslint', '--concurrency=auto', '--max-warnings=0', '.'),
    layers('src'),
    tryStep('Dead code', 'knip', '--no-progress'),
    texts(),
    appTypes('tsconfig.test.json'),
    toolingTypes(),
  ]);

/** Checks only some files, which takes seconds. Omits checks that need the whole app, such as for dead code. */
export function checkFiles(files: string[]): Promise<boolean[]> {
  const scripts = files.filter((path) => path.endsWith('.ts'));
  const ofApp = scripts.filter((path) => path.startsWith('src'));
  const project = 'dist/tsconfig.some.json';
  mkdirSync('dist', { recursive: true });
  writeFileSync(project, JSON.stringify({ extends: '../tsconfig.json', files: ofApp.map((path) => `../${path}`) }));

  return Promise.all([
    tryStep('Formatting', 'prettier', '--check', '--log-level=warn', ...files),
    texts(),
    ...(scripts.length > 0 ? [tryStep('Lint', 'eslint', '--max-warnings=0', ...scripts)] : []),
    ...(ofApp.length > 0 ? [layers(...ofApp), appTypes(project)] : []),
    ...(scripts.length > ofApp.length ? [toolingTypes()] : []),
  ]);
}
