// npm test                  everything
// npm test -- agenda        the unit tests and journeys whose path contains "agenda"
// npm run check | unit | journeys [-- agenda]   one stage, for all files or for those whose path contains "agenda"
import { globSync, readFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { buildPreview } from './lib/builds';
import { checkAll, checkFiles } from './lib/checks';
import { ensureChromium } from './lib/chromium';
import { tryStep, exitWithError, runStep } from './lib/commands';

const MAX_RERUN_JOURNEYS = 3;

/** Returns the number of failed journeys, from the file that `--last-failed` also reads. */
const countFailedJourneys = () =>
  (JSON.parse(readFileSync('test-results/.last-run.json', 'utf8')) as { failedTests: string[] }).failedTests.length;

const { values, positionals: filters } = parseArgs({ options: { only: { type: 'string' } }, allowPositionals: true });
const isFullRun = filters.length === 0;
const isStageSelected = (stage: string) => (values.only ?? stage) === stage;
const onlyChecks = values.only === 'checks';
const matchingFiles = (pattern: string) =>
  globSync(pattern).filter((path) => filters.some((filter) => path.includes(filter)));
const testsIn = (folder: string) => matchingFiles(`${folder}/**/*.test.ts`);

const testFolder = { unit: 'src', journeys: 'e2e' }[values.only ?? ''] ?? '{src,e2e}';
const selectedFiles = onlyChecks ? matchingFiles('{src,sandbox,e2e}/**/*.{ts,html,scss,json}') : testsIn(testFolder);
if (!isFullRun && selectedFiles.length === 0)
  exitWithError(`No ${onlyChecks ? 'file' : 'test'}'s path contains "${filters.join('" or "')}".`);

if (isStageSelected('checks') && (isFullRun || onlyChecks)) {
  const checks = isFullRun ? checkAll() : checkFiles(selectedFiles);
  // The build runs in parallel, because most checks use only one processor each.
  const build = isFullRun && !onlyChecks ? tryStep('Production build', 'tsx', 'scripts/build.ts') : true;
  const passed = await Promise.all([checks, build]);
  if (passed.flat().includes(false)) process.exit(1);
}

const shouldRunUnitTests = isStageSelected('unit') && (isFullRun || testsIn('src').length > 0);
const shouldRunJourneys = isStageSelected('journeys') && (isFullRun || testsIn('e2e').length > 0);
if (shouldRunUnitTests || shouldRunJourneys) await ensureChromium();
// The build for the journeys runs in parallel with the unit tests, which don't use all processors.
await Promise.all([
  shouldRunUnitTests && runStep('Unit tests', 'ng', 'test', ...testsIn('src').map((path) => `--include=${path}`)),
  shouldRunJourneys && buildPreview(),
]);

if (shouldRunJourneys) {
  const passed = await tryStep('Journeys', 'playwright', 'test', ...testsIn('e2e'));
  if (!passed) {
    const failed = countFailedJourneys();
    // If no journey has failed, Playwright itself couldn't run them, and has printed the reason.
    if (failed === 0) process.exit(1);
    // Reruns a few failed journeys one at a time, because a dialog may open late on a busy machine. The output names
    // them, so that they can be fixed. If many fail, the cause may be a fault that shows only under load.
    if (failed > MAX_RERUN_JOURNEYS) exitWithError(`More than ${MAX_RERUN_JOURNEYS} journeys have failed.`);
    await runStep('Journeys that failed at first', 'playwright', 'test', '--last-failed', '--workers=1', '-x');
  }
}
