import { Component, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import type { TextPoll } from '../../data/poll.model';

@Component({
  selector: 'pv-text-poll',
  imports: [AutosizeDirective, TranslatePipe],
  template: `
    @let isTooLong = text().length > textPoll().character_limit;
    <div class="text-poll__field">
      <textarea
        #field
        pvAutosize
        class="pv-input"
        rows="4"
        dir="auto"
        [attr.aria-label]="label()"
        [attr.aria-invalid]="isTooLong"
        [placeholder]="'ENTER_POLL_ANSWER' | translate"
        [value]="text()"
        (input)="text.set(field.value)"
      ></textarea>
    </div>
    <p class="text-poll__counter pv-muted" [class.over]="isTooLong">
      <bdi dir="ltr">{{ text().length }} / {{ textPoll().character_limit }}</bdi>
    </p>
  `,
  styleUrl: './text-poll.component.scss',
})
export class TextPollComponent {
  readonly textPoll = input.required<TextPoll>();
  readonly label = input.required<string>();
  readonly text = model.required<string>();
}
