import { ActionModel } from '@core/api/models/api-models';
import { provideActionRunner } from '@core/navigation/organiser-actions/action-runner';

export function provideAgenda() {
  return provideActionRunner(
    ActionModel.ActionEnum.OPENAGENDAFILTERS,
    () => import('./data/agenda-module.service').then((file) => file.AgendaModuleService),
    (agenda, moduleId) => agenda.openModuleWithFilterOpen(moduleId),
  );
}
