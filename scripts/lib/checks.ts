import { mkdirSync, writeFileSync } from 'node:fs';
import { tryStep } from './commands';

const checkLayers = (...sources: string[]) => tryStep('Layers', 'depcruise', '--output-type=err-long', ...sources);
const checkTexts = () => tryStep('Texts', 'tsx', 'scripts/check-texts.ts');
const checkExamples = () => tryStep('Examples in the docs', 'tsx', 'scripts/check-docs.ts');
const checkToolingTypes = () => tryStep('Types of the tooling', 'tsc', '--project', 'tsconfig.node.json');
const checkAppTypes = (project: string) =>
  tryStep('Types of the app and its templates', 'ngc', '--project', project, '--noEmit');

/** Runs all checks that don't need the running app. */
export const checkAll = () =>
  Promise.all([
    tryStep('Formatting', 'prettier', '--check', '--log-level=warn', '.'),
    tryStep('Lint', 'eslint', '--concurrency=auto', '--max-warnings=0', '.'),
    checkLayers('src'),
    tryStep('Dead code', 'knip', '--no-progress'),
    checkTexts(),
    checkExamples(),
    checkAppTypes('tsconfig.test.json'),
    checkToolingTypes(),
  ]);

/** Checks only some files, which takes seconds. Omits checks that need the whole app, such as for dead code. */
export function checkFiles(files: string[]): Promise<boolean[]> {
  const scripts = files.filter((path) => path.endsWith('.ts'));
  const appScripts = scripts.filter((path) => path.startsWith('src'));
  const project = 'dist/tsconfig.some.json';
  mkdirSync('dist', { recursive: true });
  writeFileSync(
    project,
    JSON.stringify({ extends: '../tsconfig.json', files: appScripts.map((path) => `../${path}`) }),
  );

  return Promise.all([
    tryStep('Formatting', 'prettier', '--check', '--log-level=warn', ...files),
    checkTexts(),
    checkExamples(),
    ...(scripts.length > 0 ? [tryStep('Lint', 'eslint', '--max-warnings=0', ...scripts)] : []),
    ...(appScripts.length > 0 ? [checkLayers(...appScripts), checkAppTypes(project)] : []),
    ...(scripts.length > appScripts.length ? [checkToolingTypes()] : []),
  ]);
}
