import type { Browser, Page } from '@playwright/test';
import { generateSessions, sessionsOf } from '@sandbox/features/agenda/records';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { presetLogin, medians, measureTap, withPhone, withSandbox, type Suite } from './measure';

const CARD_SELECTORS = { list: 'pv-agenda-card', calendar: 'pv-calendar-card' };

/**
 * Measures taps in the agenda of the sandbox's event `large`: with 20 rooms, which have 400 sessions per day, and with
 * 2 rooms. To time only the app, the network isn't throttled.
 */
export const agendaInteractions: Suite = async (browser) => {
  const full = await measure(browser, 20);
  const tenth = await measure(browser, 2);
  const growth = Math.max(...Object.entries(full).map(([name, time]) => time / (tenth[name] ?? NaN)));
  return [
    ...Object.entries(full).map(([name, value]) => ({ name, value, unit: 'ms', limit: 110 })),
    { name: 'Agenda: worst cost of ten times the sessions', value: Number(growth.toFixed(1)), unit: '×', limit: 2 },
  ];
};

function measure(browser: Browser, roomCount: number): Promise<Record<string, number>> {
  return withSandbox((sandbox) => {
    const event = sandbox.event('large');
    const person = personById(event, CAST.tom.id);
    sessionsOf(event).splice(0, Infinity, ...generateSessions(event, roomCount));

    return medians(() =>
      withPhone(browser, { onHallWifi: false }, async (page) => {
        person.personal_agenda = [];
        await presetLogin(page, sandbox, 'large', CAST.tom);
        return {
          ...(await tapThrough(page, sandbox.origin, 'list')),
          ...(await tapThrough(page, sandbox.origin, 'calendar')),
        };
      }),
    );
  });
}

async function tapThrough(
  page: Page,
  origin: string,
  view: keyof typeof CARD_SELECTORS,
): Promise<Record<string, number>> {
  const card = CARD_SELECTORS[view];
  await page.goto(`${origin}/large/modules/2/agenda/list?activeView=${view}`);
  // Measures only tomorrow and the day after. Unlike today, these days never have past sessions, so the time of day
  // doesn't matter.
  for (const step of ['next', 'next', 'previous']) {
    await page.locator(card).first().waitFor();
    await page.getByLabel(`Go to ${step} date`).click();
  }

  const changeDay = await measureTap(page.getByLabel('Go to next date'), card);
  await page.getByLabel('Go to previous date').click();

  const toggle = await measureTap(page.getByLabel('Add to your event schedule').first(), `${card} .attending`);

  await page.getByRole('button', { name: 'Filter', exact: true }).click();
  await page.getByRole('checkbox', { name: 'Mobility' }).check();
  const filter = await measureTap(page.getByLabel('Save filter'), 'pv-agenda-module-footer .banner');

  return {
    [`Agenda ${view}: change day`]: changeDay,
    [`Agenda ${view}: apply a filter`]: filter,
    [`Agenda ${view}: toggle a session`]: toggle,
  };
}
