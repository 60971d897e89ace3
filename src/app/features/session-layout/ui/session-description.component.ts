import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';

@Component({
  selector: 'pv-session-description',
  imports: [CompileHtmlDirective, TranslatePipe],
  template: `
    <div
      role="group"
      [attr.aria-label]="'AGENDA_ARIA_LABEL_PANEL_DESCRIPTION' | translate"
      author="organiser"
      [pvCompileHtml]="description()"
    ></div>
  `,
  styles: ':host { display: block; line-height: 1.6; }',
})
export class SessionDescriptionComponent {
  /** HTML. */
  readonly description = input.required<string | null | undefined>();
}
