import { provideEffects } from '@ngrx/effects';
import { PresenceEffects } from '../presence/presence.effects';
import { RealtimeEffects } from './realtime.effects';

export function provideRealtime() {
  return provideEffects(RealtimeEffects, PresenceEffects);
}
