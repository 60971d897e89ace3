import type { DayWindow } from '@features/meetings/data/meeting.model';
import type { Context } from 'hono';
import { findByIdOr404, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { peopleOf } from '../../platform/people';
import { availabilitySlotsOf } from './calendar';
import { unavailableTimesOf } from './records';

export function registerMeetingAvailabilityEndpoints({ api }: Routers): void {
  api.get('/mbookings/slots/', (c) => {
    const viewer = requirePerson(c);
    const { id } = findByIdOr404(peopleOf(c.var.event), c.req.query('person_id') ?? viewer.id);
    return c.json(availabilitySlotsOf(c.var.event, [id], readWindow(c)).map(({ users, ...slot }) => slot));
  });

  api.post('/mbookings/group-slots/', async (c) => {
    requirePerson(c);
    const ids = await readList(c, (id): id is number => typeof id === 'number');
    const slots = availabilitySlotsOf(c.var.event, ids, readWindow(c));
    return c.json(
      slots.map(({ start, end, users }) => ({ start, end, users, free: users.every(({ available }) => available) })),
    );
  });

  api.put('/mbookings/slots/', async (c) => {
    const person = requirePerson(c).id;
    const { from, to } = readWindow(c);
    const isInside = (range: unknown): range is { start: string; end: string } => {
      const { start = '', end = '' } = (range ?? {}) as Partial<Record<string, string>>;
      return Date.parse(start) >= Date.parse(from) && Date.parse(end) <= Date.parse(to);
    };
    const ranges = await readList(c, isInside);
    const times = unavailableTimesOf(c.var.event);
    const otherTimes = times.filter((time) => time.person !== person || !isInside(time));
    times.splice(0, times.length, ...otherTimes, ...ranges.map(({ start, end }) => ({ person, start, end })));
    return c.json(ranges);
  });
}

function readWindow(c: Context<EventEnv>): DayWindow {
  const { from = '', to = '' } = c.req.query();
  return Date.parse(from) < Date.parse(to) ? { from, to } : throwHttpError(400, 'Expected the times "from" and "to".');
}

async function readList<Item>(c: Context<EventEnv>, isItem: (item: unknown) => item is Item): Promise<Item[]> {
  const body: unknown = await c.req.json();
  return Array.isArray(body) && body.every(isItem) ? body : throwHttpError(400, 'The list is not valid.');
}
