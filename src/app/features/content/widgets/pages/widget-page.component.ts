import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { WidgetFacadeService } from '../data/widget-facade.service';
import { WidgetActions } from '../data/widget.actions';
import type { WidgetColumn } from '../data/widget.model';
import { WidgetComponent } from '../ui/widget/widget.component';

@Component({
  selector: 'pv-widget-page',
  imports: [ContentPageComponent, WidgetComponent],
  template: `
    <pv-content-page
      emptyMessage="WIDGET_NO_RESULTS"
      [status]="initialising() ? 'loading' : 'loaded'"
      [empty]="!grid().length"
    >
      <div class="grid">
        @for (line of grid(); track $index) {
          <div class="line">
            @for (tile of line; track tile.column.uuid) {
              <pv-widget
                [column]="tile.column"
                [aspectRatio]="tile.aspectRatio"
                (widgetClick)="runWidgetAction($event)"
              />
            }
          </div>
        }
      </div>
    </pv-content-page>
  `,
  styles: `
    @use 'breakpoints';

    .grid {
      inline-size: 60%;
      margin-inline: auto;
      padding: var(--pv-space-4) var(--pv-space-1);

      @include breakpoints.below(sm) {
        inline-size: 80%;
      }

      @include breakpoints.below(xs) {
        inline-size: 100%;
      }
    }

    .line {
      display: flex;
      flex-wrap: wrap;
    }
  `,
})
export class WidgetPageComponent {
  private readonly widgetFacade = inject(WidgetFacadeService);

  protected readonly initialising = toSignal(this.widgetFacade.getInitialising(), { requireSync: true });
  protected readonly grid = toSignal(this.widgetFacade.getGrid(), { requireSync: true });

  constructor() {
    onModulePage({
      enter: (moduleId) => this.widgetFacade.dispatch(WidgetActions.enterPage({ moduleId })),
      leave: () => this.widgetFacade.dispatch(WidgetActions.leavePage()),
    });
  }

  protected runWidgetAction(widget: WidgetColumn): void {
    this.widgetFacade.dispatch(WidgetActions.widgetClick({ widget }));
  }
}
