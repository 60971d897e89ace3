import { convertToParamMap } from '@angular/router';
import { newLocation, newSession, newTrack } from '@testing/sessions';
import { describe, expect, it } from 'vitest';
import { passesFilter } from './agenda-filter';
import { readAgendaQuery } from './agenda-query';
import { groupIntoColumns } from './calendar-columns';
import { placesLeft } from './places-left';
import { chipColours, sessionColours } from './session-colours';
import { buildTrackTree, isPartlySelected, toggleTrack } from './track-tree';

describe('passesFilter', () => {
  const session = newSession(1, { tracks: [newTrack(1), newTrack(2)], location: [newLocation(7)] });

  it.each([
    ['additive', [], [], true],
    ['additive', [1, 3], [], true],
    ['additive', [3], [7], true],
    ['additive', [3], [8], false],
    ['subtractive', [1, 2], [7], true],
    ['subtractive', [1, 3], [], false],
    ['subtractive', [1], [8], false],
    ['subtractive', [], [7], true],
    ['anything else', [1, 3], [], false],
  ])('with the filter "%s", tracks %j and locations %j returns %s', (filterMode, filters, locations, passes) => {
    expect(passesFilter(session, { filterMode, filters, locations })).toBe(passes);
  });
});

describe('the track tree', () => {
  const parent = newTrack(1);
  const first = newTrack(2, { parent_track: 1 });
  const second = newTrack(3, { parent_track: 1 });
  const node = { track: parent, children: [first, second] };

  it('has two levels, and is sorted by `order`', () => {
    const other = newTrack(4, { order: 0 });
    const grandchild = newTrack(5, { parent_track: 2 });
    expect(buildTrackTree([second, parent, grandchild, first, other])).toEqual([{ track: other, children: [] }, node]);
  });

  it.each([
    ['selecting a parent selects its children', [], parent, [1, 2, 3], false],
    ['deselecting a parent deselects its children', [1, 2, 3], parent, [], false],
    ['deselecting a child deselects its parent', [1, 2, 3], first, [3], true],
    ['selecting the last child selects its parent', [3], first, [1, 2, 3], false],
  ])('%s', (_, before, track, after, isPartial) => {
    const selected = toggleTrack(new Set<number>(before), node, track);
    expect(selected).toEqual(new Set<number>(after));
    expect(isPartlySelected(selected, node)).toBe(isPartial);
  });
});

describe('groupIntoColumns', () => {
  const top = newTrack(1);
  const child = newTrack(2, { parent_track: 1 });
  const sessions = [
    newSession(1, { tracks: [child] }),
    newSession(2, { tracks: [top, child], location: [newLocation(1, 'room b'), newLocation(2, 'Room A')] }),
    newSession(3, { location: [newLocation(3, 'Auditorium'), newLocation(2, 'Room A')] }),
  ];
  const byLocation = ['Auditorium 3', 'Room A 2,3', 'room b 2', 'AGENDA_CALENDAR_NO_LOCATION 1'];

  it.each([
    ['location', byLocation],
    ['unknown', byLocation],
    ['filters', ['Track 1 2', 'AGENDA_CALENDAR_NO_FILTERS 1,3']],
  ])('groups sessions by "%s"', (groupBy, expected) => {
    const columns = groupIntoColumns(sessions, groupBy, [top, child]);
    expect(columns.map((column) => `${column.title} ${column.sessions.map(({ id }) => id).join()}`)).toEqual(expected);
  });
});

it('readAgendaQuery ignores invalid values in the URL', () => {
  const query = { activeTab: '3', activeView: 'grid', activeDate: 'x', filters: ['4', 'x'], tracksOpen: '1' };
  expect(readAgendaQuery(convertToParamMap(query))).toEqual({
    filter: { filters: [4], locations: [] },
    filterOpen: false,
  });
});

it('placesLeft returns 0 for an overbooked session, and undefined for one without a limit', () => {
  const left = [2, -3].map((remaining_places) => placesLeft({ capacity: 10, remaining_places }));
  expect(left).toEqual([2, 0]);
  expect(placesLeft({ capacity: null, remaining_places: -3 })).toBeUndefined();
});

it('a chip’s text is black on a light background, and white on a dark one', () => {
  expect(chipColours('white').color).toContain('0, 0, 0');
  expect(chipColours('#000').color).toContain('255, 255, 255');
  expect(chipColours('bright')).toEqual({});
});

it.each([
  ['no colours', '', '', 'white', {}],
  ['an invalid background', 'url(x)', '#123', 'white', { text: '#123' }],
  ['only a background', '#222', '', 'white', { background: '#222', text: 'rgba(255, 255, 255, 0.87)' }],
  ['white text on a white card', '', '#fff', 'white', { background: '#333333', text: '#fff' }],
  ['white text on a dark card', '', '#fff', '#222', { text: '#fff' }],
  ['a pale but visible text', '', '#f57c00', 'white', { text: '#f57c00' }],
  ['both colours', '#fff', '#eee', 'white', { background: '#fff', text: '#eee' }],
])('sessionColours for a session with %s', (_, list_row_bk_colour, list_row_text_colour, theme, expected) => {
  expect(sessionColours({ list_row_bk_colour, list_row_text_colour }, theme)).toEqual(expected);
});
