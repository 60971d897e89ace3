const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/**
 * The target is an ISO date or a timestamp in milliseconds. Returns `undefined` if the target has passed or is invalid.
 */
export function timeLeft(target: string | undefined, now: number) {
  if (!target?.trim()) return undefined;
  const rest = (Number.isNaN(Number(target)) ? Date.parse(target) : Number.parseInt(target, 10)) - now;
  if (!(rest > 0)) return undefined;
  return {
    days: Math.floor(rest / DAY),
    hours: Math.floor((rest % DAY) / HOUR),
    minutes: Math.floor((rest % HOUR) / MINUTE),
    seconds: Math.ceil((rest % MINUTE) / SECOND),
  };
}
