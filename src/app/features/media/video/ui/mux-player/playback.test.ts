import { expect, it } from 'vitest';
import {
  withPlaybackEnded,
  withOfferedSource,
  withReloadedSource,
  type PlaybackSource,
  type Playback,
} from './playback';

const tokens = (playback_id: string) => ({ playback_id }) as PlaybackSource['tokens'];
const broadcast = { tokens: tokens('live'), isOnAir: true };
const moved = { url: 'https://example.org/live.m3u8', isOnAir: true };
const replay = { tokens: tokens('replay'), isOnAir: false };
const nothing = { tokens: null, isOnAir: false };
const [awaited, watched, over] = (['awaited', 'watched', 'over'] as const).map((phase): Playback => ({
  now: broadcast,
  phase,
}));
const watching = (now: PlaybackSource): Playback => ({ now, phase: 'watched' });

it.each([
  ['unwatched, and a replay is offered', awaited, [replay], { now: replay }],
  ['unwatched, and ends before a replay is offered', awaited, [nothing, replay], { now: replay, phase: 'over' }],
  ['watched, and a replay is offered', watched, [nothing, replay], { now: broadcast, next: replay }],
  ['watched, and moves to another URL', watched, [moved], { now: moved }],
  [
    'watched, and its replay has the same playback id',
    watched,
    [{ tokens: tokens('live'), isOnAir: false }],
    { now: broadcast, next: { tokens: tokens('live'), isOnAir: false } },
  ],
  ['watched, and continues after a break', watched, [nothing, { ...broadcast }], { next: broadcast }],
  ['watched, continues after a break, and ends', watched, [nothing, { ...broadcast }, nothing], { next: nothing }],
  ['watched to its end, and nothing follows', over, [nothing], { now: broadcast, next: nothing }],
  ['watched to its end, and a replay is offered', over, [replay], { now: replay, phase: 'over' }],
  [
    'on the air again while its replay is being watched',
    watching(replay),
    [broadcast],
    { now: replay, next: broadcast },
  ],
  [
    'watched before the server reports it, and then moves',
    watching({ ...broadcast, isOnAir: false }),
    [broadcast, moved],
    { now: moved },
  ],
])('selects the source if a broadcast is %s', (_, before, offers, expected) => {
  const after = offers.reduce<Playback | undefined>(withOfferedSource, before);
  expect(after).toMatchObject(expected);
  expect(after?.next).toEqual((expected as Partial<Playback>).next);
});

it('plays the next source at the end or on a reload, or else reloads the current one', () => {
  const waits = { ...watched, now: broadcast, next: replay } as Playback;
  expect([withPlaybackEnded(waits), withReloadedSource(waits)]).toEqual([
    { now: replay, phase: 'over' },
    { now: replay, phase: 'watched' },
  ]);
  const alone = { now: broadcast, phase: 'watched' } as const;
  expect(withPlaybackEnded(alone).now).toBe(broadcast);
  expect(withReloadedSource(alone).now).not.toBe(broadcast);
});
