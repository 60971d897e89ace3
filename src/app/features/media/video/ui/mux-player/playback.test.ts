import { expect, it } from 'vitest';
import { playbackEnded, sourceOffered, sourceReloaded, type PlaybackSource, type Playback } from './playback';

const tokens = (playback_id: string) => ({ playback_id }) as PlaybackSource['tokens'];
const broadcast = { tokens: tokens('live'), isOnAir: true };
const moved = { address: 'https://example.org/live.m3u8', isOnAir: true };
const replay = { tokens: tokens('replay'), isOnAir: false };
const nothing = { tokens: null, isOnAir: false };
const [awaited, watched, over] = (['awaited', 'watched', 'over'] as const).map((phase): Playback => ({
  now: broadcast,
  phase,
}));
const watching = (now: PlaybackSource): Playback => ({ now, phase: 'watched' });

it.each([
  ['nothing seen yet, then a replay', awaited, [replay], { now: replay }],
  ['never seen, then over, and a replay', awaited, [nothing, replay], { now: replay, phase: 'over' }],
  ['watched, then a replay', watched, [nothing, replay], { now: broadcast, next: replay }],
  ['watched, then moved', watched, [moved], { now: moved }],
  [
    'watched, then the same with other tokens',
    watched,
    [{ tokens: tokens('live'), isOnAir: false }],
    { now: broadcast, next: { tokens: tokens('live'), isOnAir: false } },
  ],
  ['watched, then another after a break', watched, [nothing, { ...broadcast }], { next: broadcast }],
  ['watched, then on again for a while, and over', watched, [nothing, { ...broadcast }, nothing], { next: nothing }],
  ['seen to its end, then a break', over, [nothing], { now: broadcast, next: nothing }],
  ['seen to its end, then a replay', over, [replay], { now: replay, phase: 'over' }],
  ['begun again, while its replay is watched', watching(replay), [broadcast], { now: replay, next: broadcast }],
  [
    'watched before the server said so, then moved',
    watching({ ...broadcast, isOnAir: false }),
    [broadcast, moved],
    { now: moved },
  ],
])('a broadcast %s', (_, before, offers, expected) => {
  const after = offers.reduce<Playback | undefined>(sourceOffered, before);
  expect(after).toMatchObject(expected);
  expect(after?.next).toEqual((expected as Partial<Playback>).next);
});

it('goes on to what has waited for its end, or is loaded again', () => {
  const waits = { ...watched, now: broadcast, next: replay } as Playback;
  expect([playbackEnded(waits), sourceReloaded(waits)]).toEqual([
    { now: replay, phase: 'over' },
    { now: replay, phase: 'watched' },
  ]);
  const alone = { now: broadcast, phase: 'watched' } as const;
  expect(playbackEnded(alone).now).toBe(broadcast);
  expect(sourceReloaded(alone).now).not.toBe(broadcast);
});
