import { isEnglishDevice } from '@core/util/text/device-language';
import { formatDate } from '@core/util/time/format-date';
import type { Challenge, LeaderboardEntry } from './gamification.model';

const PODIUM_PLACES = 3;

/** Returns `Infinity` for a challenge without a limit. */
export function attemptsLeft({ attempts_limit }: Pick<Challenge, 'attempts_limit'>, attempts: number): number {
  return attempts_limit ? Math.max(0, attempts_limit - attempts) : Infinity;
}

/** Puts at most three players on the podium. Tied players who don't fit on it come first in the list. */
export function splitPodium<Entry extends Pick<LeaderboardEntry, 'position'>>(entries: Entry[]) {
  const winners = entries.filter(({ position }) => position <= PODIUM_PLACES).slice(0, PODIUM_PLACES);
  return { winners, list: entries.filter((entry) => !winners.includes(entry)) };
}

/** Returns, for example, "05 March 2024, 02:07 PM" in English. Uses the device's time zone. */
export function formatCompletionDate(instant: string): string {
  if (!isEnglishDevice()) return formatDate(instant, { dateStyle: 'long', timeStyle: 'short' });
  const month = formatDate(instant, { month: 'long', calendar: 'gregory' });
  if (!month) return '';
  const date = new Date(instant);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const hours = date.getHours();
  const time = `${twoDigits(hours % 12 || 12)}:${twoDigits(date.getMinutes())} ${hours < 12 ? 'AM' : 'PM'}`;
  return `${twoDigits(date.getDate())} ${month} ${date.getFullYear()}, ${time}`;
}
