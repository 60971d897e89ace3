import { Component, input, output } from '@angular/core';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { TextEmojisDirective } from '@shared/emoji/text-emojis.directive';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { enterSends } from '@shared/forms/enter-sends';

@Component({
  selector: 'pv-qanda-panel-footer',
  imports: [AutosizeDirective, ReactiveFormsModule, TextEmojisDirective, TranslatePipe],
  template: `
    <div class="field">
      <textarea
        class="pv-input"
        pvAutosize
        pvTextEmojis
        rows="1"
        dir="auto"
        autocapitalize="sentences"
        enterkeyhint="send"
        [formControl]="question()"
        [placeholder]="'QANDA_PANEL_INPUT_PLACEHOLDER' | translate"
        [attr.aria-label]="'QANDA_PANEL_INPUT_PLACEHOLDER' | translate"
        (keydown.enter)="submitByKey($event)"
      ></textarea>
    </div>
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="'QANDA_PANEL_SUBMIT_BUTTON_ARIA_LABEL' | translate"
      (click)="submitClicked.emit()"
    >
      <span class="material-icons pv-mirror" aria-hidden="true">send</span>
    </button>
  `,
  styleUrl: './qanda-panel-footer.component.scss',
})
export class QandaPanelFooterComponent {
  readonly question = input.required<FormControl<string>>();
  readonly submitClicked = output();

  protected submitByKey(event: Event): void {
    if (enterSends(event)) this.submitClicked.emit();
  }
}
