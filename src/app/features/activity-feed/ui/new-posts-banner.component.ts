import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-activity-feed-new-posts-banner',
  imports: [IonButton, TranslatePipe],
  template: `
    <ion-button expand="block" (click)="pressed.emit()">
      <span slot="start" class="material-icons" aria-hidden="true">refresh</span>
      {{ 'ACTIVITY_FEED_NEW_POSTS_BANNER' | translate }}
    </ion-button>
  `,
  styles: `
    :host {
      position: sticky;
      z-index: 2;
      inset-block-start: 0.5em;
      display: block;
      // A fixed height, so that the list can reserve the space before the button is rendered.
      block-size: 3em;
      overflow-anchor: none;
    }

    ion-button {
      --border-radius: var(--pv-radius-round);
      --box-shadow: var(--pv-shadow-raised);

      block-size: 100%;
      margin: 0;
    }
  `,
  host: { class: 'pv-fade-in' },
})
export class NewPostsBannerComponent {
  readonly pressed = output();
}
