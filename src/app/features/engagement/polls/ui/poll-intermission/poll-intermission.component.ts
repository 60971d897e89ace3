import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LottieComponent } from '@shared/lottie/lottie.component';

/** A message between questions, or after the last. */
@Component({
  selector: 'pv-poll-intermission',
  imports: [CompileHtmlDirective, LottieComponent, TranslatePipe],
  template: `
    @if (completed()) {
      <pv-lottie name="completed" class="pv-fade-in" />
    }
    @if (message()) {
      <div class="intermission__message" author="organiser" [pvCompileHtml]="message()"></div>
    }
    @if (showBackButton()) {
      <div class="intermission__way-on">
        <button
          type="button"
          class="pv-stretched"
          [attr.aria-label]="'POLL_CONTINUE' | translate"
          (click)="navButtonClick.emit()"
        >
          <span class="material-icons pv-mirror" aria-hidden="true">{{ navButtonIcon() }}</span>
        </button>
        {{ navButtonText() | translate }}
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
