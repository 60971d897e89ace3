import { Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { EmojiPickerPopoverService } from '@shared/emoji/emoji-picker-popover.service';
import { TextEmojisDirective } from '@shared/emoji/text-emojis.directive';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { enterSends } from '@shared/forms/enter-sends';
import { TaggableInputDirective } from '@shared/tagging/taggable-input.directive';
import { filter, map } from 'rxjs';
import { ChatDraft } from '../../data/chat-draft';

@Component({
  selector: 'pv-chat-tab-input',
  imports: [AutosizeDirective, ReactiveFormsModule, TaggableInputDirective, TextEmojisDirective, TranslatePipe],
  providers: [ChatDraft],
  templateUrl: './chat-tab-input.component.html',
  styleUrl: './chat-tab-input.component.scss',
})
export class ChatTabInputComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly emojiPicker = inject(EmojiPickerPopoverService);

  protected readonly draft = inject(ChatDraft);
  private readonly control = this.draft.messageControl;
  protected readonly errors = toSignal(this.control.statusChanges.pipe(map(() => this.control.errors)), {
    initialValue: this.control.errors,
  });

  protected onEnter(event: Event): void {
    if (enterSends(event)) this.draft.send();
  }

  protected onEmojiPickerClicked(event: Event): void {
    this.emojiPicker
      .openEmojiPicker(event)
      .pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe((emoji) => this.draft.addEmoji(emoji));
  }
}
