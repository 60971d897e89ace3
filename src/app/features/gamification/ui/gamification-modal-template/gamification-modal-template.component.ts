import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The layout of the code modals. `--badge-background` and `--badge-color` colour its badge. */
@Component({
  selector: 'pv-gamification-modal-template',
  imports: [TranslatePipe],
  template: `
    <span class="badge material-icons" aria-hidden="true">{{ icon() }}</span>
    <h2>{{ title() | translate }}</h2>
    <p>{{ subtitle() | translate }}</p>
    <ng-content select="[content]" />
    <div class="buttons"><ng-content select="[buttons]" /></div>
  `,
  styleUrl: './gamification-modal-template.component.scss',
  // A static `title` would stay on the element, and show the key as a tooltip.
  host: { '[attr.title]': 'null' },
})
export class GamificationModalTemplateComponent {
  readonly icon = input.required<string>();
  readonly title = input.required<string>();
  readonly subtitle = input.required<string>();
}
