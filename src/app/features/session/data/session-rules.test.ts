import type { SessionRecord } from '@features/agenda/data/session.model';
import { describe, expect, it } from 'vitest';
import { hasContent, showsPlayer, videoStatus } from './session-rules';

const START = Date.UTC(2030, 4, 1, 9);
const session = (fields: object) => ({ start: new Date(START).toISOString(), ...fields }) as SessionRecord;
const video = { duration: 60 };
const simulive = { video, simulive_enabled: true };
const running = { status: 'active' };

describe('what a session plays', () => {
  it.each([
    [{ video }, true, false],
    [simulive, true, true],
    [{ livestream: running }, true, false],
    [{ video, livestream: { complete: true } }, true, true],
    [{ simulive_enabled: true }, false, false],
  ])('%j: shows a player to online attendees: %s, in person: %s', (fields, online, inPerson) => {
    const shown = [false, true].map((attending_in_person) => showsPlayer(session(fields), { attending_in_person }));
    expect(shown).toEqual([online, inPerson]);
  });

  it.each([
    [simulive, -1, 'upcoming'],
    [simulive, 0, 'on-now'],
    [{ ...simulive, livestream: running }, 60_001, 'concluded'],
    [{ video }, -1, 'concluded'],
    [{ video, livestream: { status: 'idle' } }, 0, 'upcoming'],
    [{ livestream: running }, -1, 'on-now'],
    [{ livestream: { status: 'idle', complete: true } }, 0, 'concluded'],
  ])('%j, %i ms after the start, is %s', (fields, elapsed, status) => {
    expect(videoStatus(session(fields), START + elapsed)).toBe(status);
  });

  it('counts a call as content only when it is embedded', () => {
    const shown = ['embedded', 'new_tab'].map((display) =>
      hasContent(session({ video_call: 1, video_call_display: display })),
    );
    expect(shown).toEqual([true, false]);
  });
});
