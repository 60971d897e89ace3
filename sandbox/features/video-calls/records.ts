import type { IncomingCall } from '@core/api/models/realtime.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import type { SandboxPerson } from '../../platform/people';

export interface StoredVideoCall {
  id: number;
  caller: SandboxPerson;
  callee: SandboxPerson;
  state: 'ringing' | 'accepted' | 'declined' | 'blocked';
}

export const videoCallsOf = eventState((): StoredVideoCall[] => []);

/** Starts a call, sends the invitation to the callee's devices, and returns the invitation. */
export function startVideoCall(
  event: SandboxEvent,
  caller: SandboxPerson,
  callee: SandboxPerson,
  overrides: Partial<IncomingCall> = {},
): IncomingCall {
  const id = event.nextId();
  const { apiOrigin, meetingOrigin } = event.platform;
  const endpoints = `${apiOrigin}/api/apps/${event.name}/video-calls/${id}`;
  const invitation = {
    video_call_link: `${meetingOrigin}/outside/call/${id}/`,
    accept_call_endpoint: `${endpoints}/accept/`,
    decline_call_endpoint: `${endpoints}/decline/`,
    first_name: caller.first_name,
    last_name: caller.last_name,
    profile_picture: caller.app_picture,
    ...overrides,
  };
  videoCallsOf(event).push({ id, caller, callee, state: 'ringing' });
  event.publishTo(callee, 'invite_to_video_call', invitation);
  return invitation;
}
