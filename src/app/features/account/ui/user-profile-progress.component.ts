import { LowerCasePipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { I18nService } from '@core/app/i18n/i18n.service';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import type { ProfileProgress } from '../data/profile/profile-progress';
import { CircularProgressComponent } from './circular-progress/circular-progress.component';

@Component({
  selector: 'pv-user-profile-progress',
  imports: [CircularProgressComponent, LowerCasePipe, TranslatePipe],
  template: `
    @let state = profileProgress();
    <div>
      <h1>
        {{
          (state.nextStep ? 'USER_PROFILE_PROGRESS_TITLE_INCOMPLETE' : 'USER_PROFILE_PROGRESS_TITLE_COMPLETE')
            | translate
        }}
      </h1>
      <p class="message pv-muted">{{ state.message | translate }}</p>
      @if (state.nextStep; as nextStep) {
        <p class="next-step">
          @let field = nextStep | translate;
          {{ 'USER_PROFILE_PROGRESS_NEXT_STEP' | translate: { field: isEnglish() ? (field | lowercase) : field } }}
        </p>
      }
    </div>
    <pv-circular-progress [progress]="state.progress" />
  `,
  styles: `
    @use 'breakpoints';
    @use 'colours';

    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--pv-space-4);
    }

    p {
      margin-block-start: var(--pv-space-1);
    }

    .message {
      @include breakpoints.below(sm) {
        display: none;
      }
    }

    .next-step {
      color: colours.on-card(link);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-medium);
    }
  `,
})
export class UserProfileProgressComponent {
  readonly profileProgress = input.required<ProfileProgress>();

  /** The sentence about the next step contains the field's name in lower case, but only in English. */
  protected readonly isEnglish = toSignal(
    inject(I18nService).language$.pipe(map((language) => language.startsWith('en'))),
    { initialValue: true },
  );
}
