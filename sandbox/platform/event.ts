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

  /** Returns an id for a new record. It is higher than all seeded ids. */
  nextId(): number {
    return ++this.lastId;
  }

  /** Returns the sandbox's current time in ISO format. */
  now(): string {
    return this.inMinutes(0);
  }

  /** Returns the current time plus `minutes`, in ISO format. Pass a negative number for a time in the past. */
  inMinutes(minutes: number): string {
    return toIso(this.platform.now().plus({ minutes }).toMillis());
  }

  /** Returns a local time on a day relative to today, in ISO format: `at(-1, '09:30')` is 09:30 yesterday. */
  at(days: number, time: string): string {
    const [hour, minute] = time.split(':').map(Number);
    return toIso(this.platform.now().plus({ days }).set({ hour, minute, second: 0, millisecond: 0 }).toMillis());
  }

  /** Sends a realtime message to everybody at the event. */
  publish(name: string, data: unknown = {}): void {
    this.platform.realtime.publish(this.name, name, JSON.stringify(data));
  }

  /** Sends a realtime message on one person's private channel. */
  publishTo(person: { id: number }, name: string, data: unknown = {}): void {
    this.platform.realtime.publish(this.privateChannel(person), name, JSON.stringify(data));
  }

  /**
   * Returns the name of the person's private channel. It doesn't contain the event's name, because a user who logs in
   * at a portal keeps the same private channel in the portal's events.
   */
  privateChannel(person: { id: number }): string {
    return `person-${person.id}`;
  }
}

const toIso = (milliseconds: number) => new Date(milliseconds).toISOString();

/**
 * Declares records that are kept separately for each event. Call the returned function with an event to get that
 * event's records, which `seed` creates on first use. Changes to the returned object are stored.
 */
export function eventState<State extends object>(seed: (event: SandboxEvent) => State) {
  const states = new WeakMap<SandboxEvent, State>();
  return (event: SandboxEvent): State => {
    const state = states.get(event) ?? seed(event);
    states.set(event, state);
    return state;
  };
}
