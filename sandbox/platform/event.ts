import type { Blueprint } from './blueprints';
import type { Platform } from './platform';

/** One event on the platform. Its records live in the states that features declare with `eventState`. */
export class SandboxEvent {
  private lastId = 100_000;

  constructor(
    readonly platform: Platform,
    readonly name: string,
    readonly blueprint: Blueprint,
  ) {}

  get isLarge(): boolean {
    return this.name === 'large';
  }

  /** An id for a record made at run time, above every seeded one. */
  nextId(): number {
    return ++this.lastId;
  }

  /** The sandbox's current time, as ISO text. */
  now(): string {
    return this.inMinutes(0);
  }

  /** The time some minutes from now, as ISO text. Negative: in the past. */
  inMinutes(minutes: number): string {
    return toIso(this.platform.now().plus({ minutes }).toMillis());
  }

  /** A wall-clock time ("09:30") on a day counted from today (-1, 0, 1), as ISO text. */
  at(days: number, time: string): string {
    const [hour, minute] = time.split(':').map(Number);
    return toIso(this.platform.now().plus({ days }).set({ hour, minute, second: 0, millisecond: 0 }).toMillis());
  }

  /** Sends a realtime message to everyone at the event. */
  publish(name: string, data: unknown = {}): void {
    this.platform.realtime.publish(this.name, name, JSON.stringify(data));
  }

  /** Sends a realtime message on one person's private channel. */
  publishTo(person: { id: number }, name: string, data: unknown = {}): void {
    this.platform.realtime.publish(this.privateChannel(person), name, JSON.stringify(data));
  }

  /** The channel has the same name at all events, as a portal's login keeps it in the portal's events. */
  privateChannel(person: { id: number }): string {
    return `person-${person.id}`;
  }
}

const toIso = (milliseconds: number) => new Date(milliseconds).toISOString();

/** Declares records of which every event has its own copy, seeded on first use. Change them in place. */
export function eventState<State extends object>(seed: (event: SandboxEvent) => State) {
  const states = new WeakMap<SandboxEvent, State>();
  return (event: SandboxEvent): State => {
    const state = states.get(event) ?? seed(event);
    states.set(event, state);
    return state;
  };
}
