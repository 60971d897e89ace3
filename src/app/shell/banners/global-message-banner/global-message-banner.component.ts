import { Component, input, output } from '@angular/core';
import { SafeHtmlDirective } from '@core/content/html/safe-html.directive';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-global-message-banner',
  imports: [SafeHtmlDirective, TranslatePipe],
  template: `
    <div [pvSafeHtml]="content()"></div>
    @if (dismissable()) {
      <button type="button" (click)="dismiss.emit()">{{ 'GLOBAL_BANNER_DISMISS' | translate }}</button>
    }
  `,
  styleUrl: './global-message-banner.component.scss',
})
export class GlobalMessageBannerComponent {
  readonly content = input<string>();
  readonly dismissable = input(false);
  readonly dismiss = output();
}
