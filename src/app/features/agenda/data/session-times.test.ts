import { describe, expect, it } from 'vitest';
import { findCurrentOwnSession, findCurrentSession } from './session-times';

const at = (time: string) => new Date(`2026-06-10T${time}`).toISOString();
const sessionsAt = (...times: string[]) =>
  times.map((time) => {
    const [start = '', end = ''] = time.split('-');
    return { time, start: at(start), end: at(end) };
  });

describe('today’s list', () => {
  it.each([
    ['at the current session', '10:15', ['09:00-09:45', '10:00-11:00', '10:00-10:05'], '10:00-11:00'],
    [
      'at the next session during a break, even if an exhibition is open',
      '10:50',
      ['08:30-18:00', '10:00-10:45', '11:00-12:00'],
      '11:00-12:00',
    ],
    ['at a long workshop', '15:30', ['12:30-13:30', '14:00-19:00', '20:00-23:59'], '14:00-19:00'],
    ['at a long dinner', '18:30', ['08:30-18:00', '16:30-17:00', '19:00-23:59'], '19:00-23:59'],
    ['at its top before the first session', '07:00', ['08:30-18:00'], undefined],
  ])('opens %s', (_, now, times, expected) => {
    expect(findCurrentSession(sessionsAt(...times), Date.parse(at(now)))?.time).toBe(expected);
  });

  it.each([
    ['the current workshop', '10:30', ['09:00-12:00', '09:30-10:15', '12:00-13:00'], '09:00-12:00'],
    ['the next session, not an open exhibition', '10:50', ['08:30-18:00', '10:00-10:45', '11:00-12:00'], '11:00-12:00'],
    ['the current talk, not an open exhibition', '11:10', ['10:00-16:00', '11:00-12:00'], '11:00-12:00'],
    ['the first of two overlapping talks', '10:35', ['09:00-09:45', '10:00-11:00', '10:30-11:30'], '10:00-11:00'],
    ['an exhibition after all other sessions', '12:30', ['09:00-09:45', '10:00-16:00', '11:00-12:00'], '10:00-16:00'],
    ['an all-day workshop', '13:00', ['09:00-09:45', '10:00-17:00', '19:00-22:00'], '10:00-17:00'],
    ['its top before the first session', '07:00', ['08:30-18:00', '10:00-10:45'], undefined],
  ])('of the user’s own sessions opens at %s', (_, now, times, expected) => {
    expect(findCurrentOwnSession(sessionsAt(...times), Date.parse(at(now)))?.time).toBe(expected);
  });
});
