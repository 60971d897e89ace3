// npm run bench [-- <suite>] [--no-build] [--runs=N]: measures how fast the optimised build is, with the sandbox as its
// server.
import { writeFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { buildPreview } from '../scripts/lib/builds';
import { ensureChromium } from '../scripts/lib/chromium';
import { runStep } from '../scripts/lib/commands';
import { agendaInteractions } from './agenda';
import { coldVisit } from './cold-visit';
import { endurance } from './endurance';
import { interactions } from './interactions';
import { layoutShift } from './layout-shift';
import type { Measurement, Suite } from './measure';
import { sessionChat } from './session-chat';

const SUITES: Record<string, Suite> = {
  'cold-visit': coldVisit,
  'layout-shift': layoutShift,
  agenda: agendaInteractions,
  interactions,
  'session-chat': sessionChat,
  endurance,
};

const options = process.argv.slice(2);
const suiteFilter = options.find((option) => !option.startsWith('--')) ?? '';
if (!options.includes('--no-build')) {
  await buildPreview();
  await runStep('Empty app', 'ng', 'build', 'empty-app');
}

const browser = await chromium.launch({ executablePath: await ensureChromium({ fullBrowser: true }) });
const measurements: Measurement[] = [];
try {
  for (const [name, suite] of Object.entries(SUITES))
    if (name.includes(suiteFilter)) measurements.push(...(await suite(browser)));
} finally {
  await browser.close();
}

const rows = measurements.map(
  ({ name, value, unit, limit }) => [name, { value, limit, unit, met: value <= limit }] as const,
);
console.table(Object.fromEntries(rows));
writeFileSync('bench/results.json', `${JSON.stringify(measurements, null, 2)}\n`);
