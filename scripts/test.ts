// npm test                  everything
// npm test -- agenda        the unit tests and journeys whose path holds "agenda"
// npm run check | unit | journeys [-- agenda]   one stage, of all or of the files whose path holds "agenda"
import { globSync, readFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { buildPreview } from './lib/builds';
import { checkAll, checkFiles } from './lib/checks';
import { ensureChromium } from './lib/chromium';
import { tryStep, exitWithError, runStep } from './lib/commands';

const MOST_REPEATED = 3;

/** Playwright names them here, also for `--last-failed`. */
const failedJourneys = () =>
  (JSON.parse(readFileSync('test-results/.last-run.json', 'utf8')) as { failedTests: string[] }).failedTests.length;

const { values, positionals: filters } = parseArgs({ options: { only: { type: 'string' } }, allowPositionals: true });
const whole = filters.length === 0;
const wanted = (stage: string) => (values.only ?? stage) === stage;
const isCheck = values.only === 'checks';
const meant = (pattern: string) => globSync(pattern).filter((path) => filters.some((filter) => path.includes(filter)));
const testsIn = (folder: string) => meant(`${folder}/**/*.test.ts`);

const testFolder = { unit: 'src', journeys: 'e2e' }[values.only ?? ''] ?? '{src,e2e}';
const found = isCheck ? meant('{src,sandbox,e2e}/**/*.{ts,html,scss,json}') : testsIn(testFolder);
if (!whole && found.length === 0)
  exitWithError(`No ${isCheck ? 'file' : 'test'}'s path holds "${filters.join('" or "')}".`);

if (wanted('checks') && (whole || isCheck)) {
  const checks = whole ? checkAll() : checkFiles(found);
  // Most checks need one processor each, which leaves some to this build.
  const build = whole && !isCheck ? tryStep('Production build', 'tsx', 'scripts/build.ts') : true;
  const passed = await Promise.all([checks, build]);
  if (passed.flat().includes(false)) process.exit(1);
}

const withUnits = wanted('unit') && (whole || testsIn('src').length > 0);
const withJourneys = wanted('journeys') && (whole || testsIn('e2e').length > 0);
if (withUnits || withJourneys) await ensureChromium();
// The unit tests leave processors to the journeys' build.
await Promise.all([
  withUnits && runStep('Unit tests', 'ng', 'test', ...testsIn('src').map((path) => `--include=${path}`)),
  withJourneys && buildPreview(),
]);

if (withJourneys) {
  const passed = await tryStep('Journeys', 'playwright', 'test', ...testsIn('e2e'));
  if (!passed) {
    const failed = failedJourneys();
    // The run could not begin, and has said why.
    if (failed === 0) process.exit(1);
    // One late dialog on a busy machine does not turn a run red: what has failed runs once more, by itself, and the output
    // names it, so that it can be mended next. More than a few are a fault that shows only under load.
    if (failed > MOST_REPEATED) exitWithError(`More than ${MOST_REPEATED} journeys have failed.`);
    await runStep('Journeys that failed at first', 'playwright', 'test', '--last-failed', '--workers=1', '-x');
  }
}
