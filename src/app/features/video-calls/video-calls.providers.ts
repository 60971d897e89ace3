import { provideActionRunner } from '@core/actions/action-runner';
import { ActionModel } from '@core/models/api-models';
import { provideEffects } from '@ngrx/effects';
import { VideoCallEffects } from './data/video-call.effects';

export function provideVideoCalls() {
  return [
    provideEffects(VideoCallEffects),
    provideActionRunner(
      ActionModel.ActionEnum.OPENRONDELOROOM,
      () => import('./rooms/data/rondelo.service').then((file) => file.RondeloService),
      (rooms, roomId) => rooms.generateLinkAndOpenRoom(roomId),
    ),
  ];
}
