// The host page's first script asks for what the opened page needs at once, long before the app can. The app then finds
// the answers waiting.

interface Answer {
  body: unknown;
  headers: [string, string][];
  status: number;
}

/** Empty after any failure, which leaves the question to the app. */
export type EarlyAnswer = Promise<Answer | undefined>;

interface Kept {
  answer: EarlyAnswer;
  /** What has arrived serves without delay, so that a page is drawn at once with what it shows. */
  arrived?: Answer;
  asked: number;
}

/** Later it would be old news. */
const KEPT_FOR_MS = 20_000;

const early = globalThis as { earlyAnswers?: Map<string, Kept> };

/** An answer belongs to one address, one language and one login. */
function keyOf(url: string, language: string | null | undefined, authorization: string | null | undefined): string {
  const { origin, pathname, searchParams } = new URL(url, location.href);
  return JSON.stringify([origin, pathname, [...searchParams], language ?? null, authorization ?? null]);
}

/** Gives a function that says whether the app has come for the answer. */
export function keepEarlyAnswer(url: string, headers: Record<string, string>, answer: EarlyAnswer): () => boolean {
  const answers = (early.earlyAnswers ??= new Map<string, Kept>());
  const key = keyOf(url, headers['Accept-Language'], headers['Authorization']);
  const kept: Kept = { answer, asked: Date.now() };
  answers.set(key, kept);
  void answer.then((arrived) => (kept.arrived = arrived));
  return () => answers.get(key) !== kept;
}

/** Each answer serves once. */
export function takeEarlyAnswer(
  url: string,
  language: string | null,
  authorization: string | null,
): EarlyAnswer | Answer | undefined {
  if (!early.earlyAnswers?.size) return undefined;
  const key = keyOf(url, language, authorization);
  const kept = early.earlyAnswers.get(key);
  early.earlyAnswers.delete(key);
  return kept && Date.now() - kept.asked < KEPT_FOR_MS ? (kept.arrived ?? kept.answer) : undefined;
}
