import { randomUUID } from 'node:crypto';
import { eventState, type SandboxEvent } from '../../platform/event';
import type { SandboxPerson } from '../../platform/people';
import type { Platform } from '../../platform/platform';

type Purpose = 'verify' | 'reset' | 'sso';

const tokensOf = eventState(() => new Map<string, { purpose: Purpose; person: SandboxPerson }>());

/** Issues a token that contains the event's name, because the request that redeems the token doesn't name the event. */
export function issueOneTimeToken(event: SandboxEvent, person: SandboxPerson, purpose: Purpose): string {
  const token = `${event.name}_${randomUUID()}`;
  tokensOf(event).set(token, { purpose, person });
  return token;
}

export function redeemOneTimeToken(platform: Platform, token: string, purpose: Purpose) {
  const event = platform.findEvent(token.slice(0, token.lastIndexOf('_')));
  const issued = event && tokensOf(event).get(token);
  if (!event || issued?.purpose !== purpose) return undefined;
  tokensOf(event).delete(token);
  return { event, person: issued.person };
}
