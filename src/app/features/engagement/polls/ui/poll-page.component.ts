import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageComponent } from '@shared/page/page.component';

/** The layout of a page that shows one question at a time. */
@Component({
  selector: 'pv-poll-page',
  imports: [IonContent, PageComponent],
  template: `
    <pv-page>
      <ion-content [class]="contentClass()">
        <div class="poll-page pv-column">
          @if (heading()) {
            <h1 class="pv-on-background">{{ heading() }}</h1>
          }
          <ng-content />
        </div>
      </ion-content>
    </pv-page>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }

    .poll-page {
      --pv-no-data-padding: 0;

      display: grid;
      grid-template: minmax(min-content, 1fr) / minmax(0, 1fr);
      min-block-size: 100%;

      &:has(> h1) {
        grid-template-rows: auto 1fr;
      }

      // On a phone, notification cards cover the bottom of the page. The padding lets the user scroll the last button
      // above the cards. The padding is permanent, so that the page doesn't move when a card closes.
      @media (width <= 600px) {
        &:has(pv-poll-controls) {
          padding-block-end: 8rem;
        }
      }
    }

    h1 {
      margin-block-end: var(--pv-space-3);
      color: var(--pv-muted-text-color);
      font-size: var(--pv-font-body);
      letter-spacing: 0;
    }
  `,
})
export class PollPageComponent {
  /** A CSS class that the event's own style sheet can select. */
  readonly contentClass = input('');
  readonly heading = input<string>();
}
