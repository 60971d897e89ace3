import { Component, DestroyRef, ErrorHandler, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { parseWholeId } from '@core/api/http/api-path';
import { injectAppName } from '@core/app/current-app-name';
import { ModuleService } from '@core/navigation/modules/module.service';
import { switchMap } from 'rxjs';
import { PressableDirective } from '../directives/pressable.directive';

@Component({
  selector: 'pv-open-module',
  template: '<ng-content />',
  styles: ':host { cursor: pointer; }',
  hostDirectives: [PressableDirective],
  host: { '(click)': 'open()' },
})
export class OpenModuleComponent {
  readonly id = input(undefined, { transform: parseWholeId });

  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly modules = inject(ModuleService);

  protected open(): void {
    const id = this.id();
    if (id === undefined) return;
    this.modules
      .getModule(this.appName(), id)
      .pipe(
        takeUntilDestroyed(this.destroyRef),
        switchMap((module) => this.modules.handleModule(module)),
      )
      .subscribe({ error: (error: unknown) => this.errorHandler.handleError(error) });
  }
}
