import { Component } from '@angular/core';

@Component({
  selector: 'pv-business-card-skeleton',
  template: '',
  styles: `
    @use 'business-card' as card;

    :host {
      @include card.shape;

      display: block;
    }
  `,
  host: { class: 'pv-skeleton' },
})
export class BusinessCardSkeletonComponent {}
