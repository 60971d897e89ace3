const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/**
 * The target is an ISO date or a timestamp in milliseconds. Returns `undefined` if the target has passed or is invalid.
 */
export function timeLeft(target: string | undefined, now: number) {
  if (!target?.trim()) return undefined;
  const end = Number.isNaN(Number(target)) ? Date.parse(target) : Number.parseInt(target, 10);
  // Rounds up to whole seconds first. Otherwise, 2 minutes would appear as 1 minute and 60 seconds.
  const rest = Math.ceil((end - now) / SECOND) * SECOND;
  if (!(rest > 0)) return undefined;
  return {
    days: Math.floor(rest / DAY),
    hours: Math.floor((rest % DAY) / HOUR),
    minutes: Math.floor((rest % HOUR) / MINUTE),
    seconds: (rest % MINUTE) / SECOND,
  };
}
