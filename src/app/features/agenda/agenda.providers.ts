import { provideActionRunner } from '@core/actions/action-runner';
import { ActionModel } from '@core/models/api-models';

export function provideAgenda() {
  return provideActionRunner(
    ActionModel.ActionEnum.OPENAGENDAFILTERS,
    () => import('./data/agenda-module.service').then((file) => file.AgendaModuleService),
    (agenda, moduleId) => agenda.openModuleWithFilterOpen(moduleId),
  );
}
