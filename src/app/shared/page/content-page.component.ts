import { Component, inject, input } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from './load-state.component';
import { PageComponent } from './page.component';
import { RefresherComponent } from './refresher.component';

/**
 * A complete page that shows a spinner, and then its content or a failure card. Pull to refresh works only after a
 * failure, and retries the request.
 */
@Component({
  selector: 'pv-content-page',
  imports: [IonContent, LoadStateComponent, PageComponent, RefresherComponent],
  template: `
    <pv-page>
      <ion-content>
        @if (status() === 'failed') {
          <pv-refresher [refreshing]="false" (doRefresh)="readRetry.tryAgain()" />
        }
        <pv-load-state [status]="status()" [empty]="empty()" [emptyMessage]="emptyMessage()">
          <ng-content />
        </pv-load-state>
      </ion-content>
    </pv-page>
  `,
  styles: `
    :host {
      display: block;
      flex: 1;
      block-size: 100%;
      min-block-size: 0;
    }

    pv-load-state {
      min-block-size: 100%;
    }
  `,
})
export class ContentPageComponent {
  protected readonly readRetry = inject(ReadRetryService);

  readonly status = input.required<LoadStatus>();
  readonly empty = input(false);
  readonly emptyMessage = input<string>();
}
