import type { IncomingCall } from '@core/api/models/realtime.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const VideoCallActions = createActionGroup({
  source: 'Video Call',
  events: {
    'Accept Call': props<{ incomingCall: IncomingCall }>(),
    'Decline Call': props<{ incomingCall: IncomingCall }>(),
    'Block Caller': props<{ incomingCall: IncomingCall }>(),
  },
});

export const VideoCallApiActions = createActionGroup({
  source: 'Video Calls Api',
  events: {
    'Invite To Call Success': props<{ incomingCall: IncomingCall }>(),
    'Invite To Call Failure': props<{ error: unknown }>(),
    'Block Caller': props<{ incomingCall: IncomingCall }>(),
    'Block Caller Success': emptyProps(),
    'Block Caller Failure': props<{ error: unknown }>(),
    'Decline Call Success': emptyProps(),
    'Decline Call Failure': props<{ error: unknown }>(),
  },
});
