import { booleanAttribute, Component, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { TextEmojisDirective } from '@shared/emoji/text-emojis.directive';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { enterSends } from '@shared/forms/enter-sends';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { startWith, switchMap } from 'rxjs';

@Component({
  selector: 'pv-chat-composer',
  imports: [AutosizeDirective, LoadingSpinnerComponent, ReactiveFormsModule, TextEmojisDirective, TranslatePipe],
  templateUrl: './chat-composer.component.html',
  styleUrl: './chat-composer.component.scss',
})
export class ChatComposerComponent {
  readonly draft = input.required<FormControl<string>>();
  /** Shows "Send" on the button instead of an icon. */
  readonly showSendLabel = input(false, { transform: booleanAttribute });
  /** Shows a spinner on the button and disables it. Enter still sends. */
  readonly busy = input(false);
  readonly send = output();

  protected readonly text = toSignal(
    toObservable(this.draft).pipe(switchMap((draft) => draft.valueChanges.pipe(startWith(draft.value)))),
  );

  protected onEnter(event: Event): void {
    if (enterSends(event)) this.send.emit();
  }
}
