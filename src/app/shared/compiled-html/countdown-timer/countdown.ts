const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** What is left until the target, an ISO date or milliseconds; nothing once it is reached, or if it is no date. */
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
