import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

// These styles are inline and `!important`, so that an event's own style sheet can't hide the logo.
const ALWAYS_SHOWN =
  'position: static !important; display: block !important; opacity: 1 !important; visibility: visible !important';

@Component({
  selector: 'pv-powered-by-logo',
  imports: [TranslatePipe],
  template: `
    <img
      width="148"
      height="40"
      style="${ALWAYS_SHOWN}"
      [src]="'/assets/images/powered-by/powered-by-' + shade() + '.svg'"
      [alt]="'SHARED_POWERED_BY' | translate"
    />
  `,
  styles: 'img { margin-inline: auto; }',
  host: { style: ALWAYS_SHOWN },
})
export class PoweredByComponent {
  /** The shade of the logo itself: "light" suits a dark background. */
  readonly shade = input<'light' | 'dark'>('dark');
}
