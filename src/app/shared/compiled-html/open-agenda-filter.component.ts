import { Component, DestroyRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { parseWholeId } from '@core/api/http/api-path';
import { ActionModel } from '@core/api/models/api-models';
import { injectAppName } from '@core/app/current-app-name';
import { ModuleService } from '@core/navigation/modules/module.service';
import { ActionHandlerService } from '@core/navigation/organiser-actions/action-handler.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { filter } from 'rxjs';
import { PressableDirective } from '../directives/pressable.directive';

@Component({
  selector: 'pv-open-agenda-filter',
  template: '<ng-content />',
  styles: ':host { cursor: pointer; }',
  hostDirectives: [PressableDirective],
  host: { '(click)': 'open()' },
})
export class OpenAgendaFilterComponent {
  readonly id = input(undefined, { transform: parseWholeId });

  private readonly actionHandler = inject(ActionHandlerService);
  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly modules = inject(ModuleService);
  private readonly toasts = inject(ToastService);

  protected open(): void {
    const id = this.id();
    if (id === undefined) return;
    this.modules
      .getModule(this.appName(), id)
      .pipe(
        filter(({ type }) => type === MODULE_ROUTE_PATHS.agenda),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: () =>
          void this.actionHandler.handleAction({ action: ActionModel.ActionEnum.OPENAGENDAFILTERS, value: String(id) }),
        error: () => this.toasts.error('AGENDA_UNAVAILABLE'),
      });
  }
}
