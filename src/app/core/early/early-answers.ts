// The host page's first script asks for what the opened page needs at once, long before the app can. The app then finds
// the answers waiting.

interface Answer {
  body: unknown;
  headers: [string, string][];
  status: number;
}

/** `undefined` after any failure. The app then sends the request itself. */
export type EarlyAnswer = Promise<Answer | undefined>;

interface Kept {
  answer: EarlyAnswer;
  /** The answer, once it is there. The app then need not wait for the promise, and draws the page with it at once. */
  arrived?: Answer;
  /** When it was there. One that is still on its way is as good as a request that the app would send now. */
  since: number;
}

/** An older answer is not used any more. */
const KEPT_FOR_MS = 20_000;

const early = globalThis as { earlyAnswers?: Map<string, Kept> };

/** An answer belongs to one address, one language and one login. */
function keyOf(url: string, language: string | null | undefined, authorization: string | null | undefined): string {
  const { origin, pathname, searchParams } = new URL(url, location.href);
  searchParams.delete('cacheBuster');
  return JSON.stringify([origin, pathname, [...searchParams], language ?? null, authorization ?? null]);
}

/** Gives a function that says whether the app has come for the answer. */
export function keepEarlyAnswer(url: string, headers: Record<string, string>, answer: EarlyAnswer): () => boolean {
  const answers = (early.earlyAnswers ??= new Map<string, Kept>());
  const key = keyOf(url, headers['Accept-Language'], headers['Authorization']);
  const kept: Kept = { answer, since: Infinity };
  answers.set(key, kept);
  void answer.then((arrived) => Object.assign(kept, { arrived, since: Date.now() }));
  return () => answers.get(key) !== kept;
}

/** Gives an answer to one request only. If the app asks again, it wants a new one. */
export function takeEarlyAnswer(
  url: string,
  language: string | null,
  authorization: string | null,
): EarlyAnswer | Answer | undefined {
  if (!early.earlyAnswers?.size) return undefined;
  const key = keyOf(url, language, authorization);
  const kept = early.earlyAnswers.get(key);
  early.earlyAnswers.delete(key);
  return kept && Date.now() - kept.since < KEPT_FOR_MS ? (kept.arrived ?? kept.answer) : undefined;
}
