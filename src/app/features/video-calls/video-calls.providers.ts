import { ActionModel } from '@core/api/models/api-models';
import { provideActionRunner } from '@core/navigation/organiser-actions/action-runner';

export function provideVideoCalls() {
  return provideActionRunner(
    ActionModel.ActionEnum.OPENRONDELOROOM,
    () => import('./rooms/data/rondelo.service').then((file) => file.RondeloService),
    (rooms, roomId) => rooms.generateLinkAndOpenRoom(roomId),
  );
}
