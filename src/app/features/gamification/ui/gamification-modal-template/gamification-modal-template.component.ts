import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The layout of the dialogs for challenge codes. `--badge-background` and `--badge-color` colour the icon's badge. */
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
  // Removes the `title` attribute, because browsers would show its translation key as a tooltip.
  host: { '[attr.title]': 'null' },
})
export class GamificationModalTemplateComponent {
  readonly icon = input.required<string>();
  readonly title = input.required<string>();
  readonly subtitle = input.required<string>();
}
