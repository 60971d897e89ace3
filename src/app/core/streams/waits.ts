/** The shortest and the longest wait, in milliseconds. Each phone chooses its own in between. */
export type Wait = readonly [shortest: number, longest: number];

/**
 * When a phone asks the server about what it has heard. Messages reach a hall of 5,000 phones in the same moment, and
 * the server should get no more than 500 requests a second from them.
 *
 * | What is heard                                                    | When a phone asks                              |
 * | ---------------------------------------------------------------- | ---------------------------------------------- |
 * | the record itself, or what changes nothing on show               | never                                          |
 * | by everybody: a save, a live poll's next question, a stream that | at a moment of its own: `everybody`            |
 * | begins, a session that ends, the return of the network           |                                                |
 * | the same, for what only stands around the page                   | at a moment of its own: `aside`                |
 * | by those on one page: votes, scores, comments                    | after a silence of its own length: `silence`,  |
 * |                                                                  | or `unrest` if they never pause                |
 * | by one phone alone, as it starts or wakes                        | at once: `alone`                               |
 *
 * A tap, and coming back to the app, end each wait but the one for silence (`spreadOut`, `onceQuiet`).
 */
export const WAITS = {
  everybody: [300, 10_000],
  aside: [300, 60_000],
  silence: [1000, 10_000],
  unrest: [10_000, 20_000],
  /** Long enough for what comes together, such as a message for each channel, to count as one. */
  alone: [300, 2000],
} as const satisfies Record<string, Wait>;

export function waitWithin([shortest, longest]: Wait): number {
  return shortest + Math.random() * (longest - shortest);
}
