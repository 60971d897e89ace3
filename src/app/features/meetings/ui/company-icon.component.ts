import { Component, computed, input } from '@angular/core';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { MeetingCompany } from '../data/meeting.model';

const SIZES = {
  xsmall: { width: 2, font: 0.8 },
  small: { width: 2.4, font: 0.9 },
  medium: { width: 3, font: 1 },
  large: { width: 4.5, font: 1.5 },
  xlarge: { width: 5, font: 2 },
  xxlarge: { width: 5.5, font: 2.5 },
};

export type AvatarSize = keyof typeof SIZES;

/** A company's logo or else its initials, as a round avatar. Screen readers skip it, so name the company next to it. */
@Component({
  selector: 'pv-company-icon',
  imports: [ImageDimensionsPipe, UnlessBrokenPipe],
  template: `
    @if (company(); as company) {
      <span aria-hidden="true" [style.inline-size.rem]="measures().width" [style.font-size.rem]="measures().font">
        @if (company.logo | imageDimensions: srcSize() | unlessBroken; as src) {
          <img loading="lazy" [src]="src" [alt]="company.company_name || ''" />
        } @else {
          {{ companyInitials() }}
        }
      </span>
    }
  `,
  styles: `
    @use 'colours';

    :host {
      display: inline-flex;
      flex: none;
    }

    span {
      display: grid;
      flex: none;
      grid-template: 100% / 100%;
      place-items: center;
      aspect-ratio: 1;
      overflow: hidden;
      border: 1px solid colours.on-card(accent);
      border-radius: 50%;
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);
      font-weight: var(--pv-weight-strong);
    }

    img {
      inline-size: 100%;
      block-size: 100%;
      background: var(--pv-card-background);
      object-fit: contain;
    }
  `,
  host: { '[class]': '"size-" + size()' },
})
export class CompanyIconComponent {
  readonly company = input<MeetingCompany | null>();
  readonly size = input<AvatarSize>('medium');
  /** The size in pixels that is requested from the image server. */
  readonly srcSize = input(80);

  protected readonly measures = computed(() => SIZES[this.size()]);
  protected readonly companyInitials = computed(() =>
    this.company()
      ?.company_name.split(' ', 2)
      .map((word) => Array.from(word)[0])
      .join(''),
  );
}
