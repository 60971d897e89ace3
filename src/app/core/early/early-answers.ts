// The host page's first script asks for what the opened page needs at once, long before the app can. The app then finds
// the answers waiting.

/** Empty after any failure, which leaves the question to the app. */
export type EarlyAnswer = Promise<{ body: unknown; headers: [string, string][]; status: number } | undefined>;

/** Later it would be old news. */
const KEPT_FOR_MS = 20_000;

const early = globalThis as { earlyAnswers?: Map<string, { answer: EarlyAnswer; asked: number }> };

/** An answer belongs to one address, one language and one login. */
function keyOf(url: string, language: string | null | undefined, authorization: string | null | undefined): string {
  const { origin, pathname, searchParams } = new URL(url, location.href);
  return JSON.stringify([origin, pathname, [...searchParams], language ?? null, authorization ?? null]);
}

export function keepEarlyAnswer(url: string, headers: Record<string, string>, answer: EarlyAnswer): void {
  early.earlyAnswers ??= new Map();
  const key = keyOf(url, headers['Accept-Language'], headers['Authorization']);
  early.earlyAnswers.set(key, { answer, asked: Date.now() });
}

/** Each answer serves once. */
export function takeEarlyAnswer(
  url: string,
  language: string | null,
  authorization: string | null,
): EarlyAnswer | undefined {
  if (!early.earlyAnswers?.size) return undefined;
  const key = keyOf(url, language, authorization);
  const kept = early.earlyAnswers.get(key);
  early.earlyAnswers.delete(key);
  return kept && Date.now() - kept.asked < KEPT_FOR_MS ? kept.answer : undefined;
}
