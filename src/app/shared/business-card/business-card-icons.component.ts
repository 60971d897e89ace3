import { Component, input } from '@angular/core';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { PersonIconComponent } from '../person-icon/person-icon.component';
import { ImageDimensionsPipe } from '../pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '../pipes/unless-broken.pipe';

/** The card owner's picture and the company's logo, which overlap. */
@Component({
  selector: 'pv-business-card-icons',
  imports: [ImageDimensionsPipe, PersonIconComponent, UnlessBrokenPipe],
  template: `
    <pv-person-icon [person]="person()" />
    @if (companyIcon() | imageDimensions: 80 | unlessBroken; as logo) {
      <img alt="" loading="lazy" [src]="logo" />
    }
  `,
  styles: `
    :host {
      --person-icon-width: var(--side);
      --person-icon-height: var(--side);
      --person-icon-border-width: 2px;
      --person-icon-border-color: #cbcbcb;

      display: flex;
      flex: none;
    }

    img {
      inline-size: var(--side);
      block-size: var(--side);
      margin-inline-start: -10px;
      border: 2px solid var(--person-icon-border-color);
      border-radius: 50%;
      background: white;
      object-fit: cover;
    }
  `,
  host: { '[style.--side.px]': 'sides[size()]' },
})
export class BusinessCardIconsComponent {
  protected readonly sides = { default: 55, thumbnail: 43, stacked: 38 };

  readonly person = input.required<PersonIdentity>();
  readonly size = input<'default' | 'thumbnail' | 'stacked'>('default');
  readonly companyIcon = input<string | null>();
}
