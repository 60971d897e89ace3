import { mkdirSync, writeFileSync } from 'node:fs';
import { attempt } from './commands';

const layers = (...sources: string[]) => attempt('Layers', 'depcruise', '--output-type=err-long', ...sources);
const texts = () => attempt('Texts', 'tsx', 'scripts/check-texts.ts');
const toolingTypes = () => attempt('Types of the tooling', 'tsc', '--project', 'tsconfig.node.json');
const appTypes = (project: string) =>
  attempt('Types of the app and its templates', 'ngc', '--project', project, '--noEmit');

/** Everything that shows without running the app. */
export const checkAll = () =>
  Promise.all([
    attempt('Formatting', 'prettier', '--check', '--log-level=warn', '.'),
    attempt('Lint', 'eslint', '--concurrency=auto', '--max-warnings=0', '.'),
    layers('src'),
    attempt('Dead code', 'knip', '--no-progress'),
    texts(),
    appTypes('tsconfig.test.json'),
    toolingTypes(),
  ]);

/** The same for some files, in seconds. What only the whole app shows, such as dead code, is left out. */
export function checkFiles(files: string[]): Promise<boolean[]> {
  const scripts = files.filter((path) => path.endsWith('.ts'));
  const ofApp = scripts.filter((path) => path.startsWith('src'));
  const project = 'dist/tsconfig.some.json';
  mkdirSync('dist', { recursive: true });
  writeFileSync(project, JSON.stringify({ extends: '../tsconfig.json', files: ofApp.map((path) => `../${path}`) }));

  return Promise.all([
    attempt('Formatting', 'prettier', '--check', '--log-level=warn', ...files),
    texts(),
    ...(scripts.length > 0 ? [attempt('Lint', 'eslint', '--max-warnings=0', ...scripts)] : []),
    ...(ofApp.length > 0 ? [layers(...ofApp), appTypes(project)] : []),
    ...(scripts.length > ofApp.length ? [toolingTypes()] : []),
  ]);
}
