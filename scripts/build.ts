import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { buildApp } from './lib/builds';
import { exitWithError } from './lib/commands';
import {
  clientsInFirstDownload,
  FIRST_DOWNLOAD_BUDGET_KB,
  firstDownloadKb,
  PLAIN_FIRST_DOWNLOAD_BUDGET_KB,
} from './lib/download-size';

const OUTPUT = 'dist/app/browser';

const { plain } = parseArgs({ options: { plain: { type: 'boolean' } } }).values;

await buildApp({ plain });

const leakingFiles = globSync(`${OUTPUT}/**/*.{js,json,html}`).filter((path) =>
  readFileSync(path, 'utf8').includes('pelvaro-sandbox'),
);
if (leakingFiles.length > 0)
  exitWithError(`The sandbox's settings are in the deployable app: ${leakingFiles.join(', ')}`);

// A plain build is for emergencies, so problems with its first download are only warnings.
const reportProblem = plain ? (problem: string) => console.warn(`Warning: ${problem}`) : exitWithError;

const eagerClients = clientsInFirstDownload(join(OUTPUT, 'index.html'));
if (eagerClients.length > 0)
  reportProblem(`In the first download, but to be loaded with import(): ${eagerClients.join(', ')}`);

const budget = plain ? PLAIN_FIRST_DOWNLOAD_BUDGET_KB : FIRST_DOWNLOAD_BUDGET_KB;
const size = firstDownloadKb(join(OUTPUT, 'index.html'));
console.log(`First download: ${size.toFixed(1)} KB of ${budget} KB (Brotli)`);
if (size > budget) reportProblem('The first download is over its budget: load the new code with import().');
