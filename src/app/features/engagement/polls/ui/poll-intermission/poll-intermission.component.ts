import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LottieComponent } from '@shared/lottie/lottie.component';

/** A message between two questions, or after the last question. */
@Component({
  selector: 'pv-poll-intermission',
  imports: [CompileHtmlDirective, LottieComponent, TranslatePipe],
  template: `
    @if (completed()) {
      <pv-lottie name="completed" class="pv-fade-in" />
    }
    @if (message()) {
      <div data-news class="intermission__message">
        <div author="organiser" [pvCompileHtml]="message()"></div>
      </div>
    }
    @if (showBackButton()) {
      <div class="intermission__way-on">
        <button
          type="button"
          class="pv-stretched"
          [attr.aria-label]="navButtonText() | translate"
          (click)="navButtonClick.emit()"
        >
          <span class="material-icons pv-mirror" aria-hidden="true">{{ navButtonIcon() }}</span>
        </button>
        <span aria-hidden="true">{{ navButtonText() | translate }}</span>
      </div>
    }
  `,
  styleUrl: './poll-intermission.component.scss',
  host: { class: 'pv-card pv-fade-in' },
})
export class PollIntermissionComponent {
  /** HTML. */
  readonly message = input.required<string>();
  readonly completed = input(false);
  readonly navButtonText = input('CONTINUE');
  readonly navButtonIcon = input('chevron_right');
  readonly showBackButton = input(true);

  readonly navButtonClick = output();
}
