import { afterRenderEffect, Component, input, output, signal, viewChild } from '@angular/core';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';

/** Pull to refresh, as a child of `ion-content`. The spinner disappears when `refreshing` is false. */
@Component({
  selector: 'pv-refresher',
  imports: [IonRefresher, IonRefresherContent],
  template: `
    <ion-refresher slot="fixed" aria-hidden="true" (ionRefresh)="onPull()">
      <ion-refresher-content />
    </ion-refresher>
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-refresher {
      --ion-color-step-250: var(--pv-card-background);
      --ion-color-step-200: var(--pv-divider-color);

      position: absolute;
      z-index: 2;
    }
  `,
  host: { slot: 'fixed' },
})
export class RefresherComponent {
  /** Must become true synchronously on `doRefresh`, such as in a reducer, or the spinner disappears. */
  readonly refreshing = input.required<boolean>();
  readonly doRefresh = output();

  private readonly control = viewChild.required(IonRefresher);
  private readonly pulled = signal(false);

  constructor() {
    afterRenderEffect(() => {
      if (!this.pulled() || this.refreshing()) return;
      this.pulled.set(false);
      void this.control().complete();
    });
  }

  protected onPull(): void {
    this.doRefresh.emit();
    this.pulled.set(true);
  }
}
