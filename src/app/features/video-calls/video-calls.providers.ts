import { provideActionRunner } from '@core/actions/action-runner';
import { ActionModel } from '@core/models/api-models';

export function provideVideoCalls() {
  return provideActionRunner(
    ActionModel.ActionEnum.OPENRONDELOROOM,
    () => import('./rooms/data/rondelo.service').then((file) => file.RondeloService),
    (rooms, roomId) => rooms.generateLinkAndOpenRoom(roomId),
  );
}
