import { Directive, ElementRef, inject } from '@angular/core';
import { ChatEmojiService } from './chat-emoji.service';

/** No other way to write leaves the browser's Undo in order, so browsers keep this one. */
const editor: { execCommand(command: 'insertText', showUi: false, text: string): boolean } = document;

/**
 * On an input or textarea: turns emoticons into emoji as they are typed, but not within a word that is being composed.
 */
@Directive({
  selector: 'input[pvTextEmojis], textarea[pvTextEmojis]',
  host: { '(input)': 'onInput($event)', '(compositionend)': 'rewrite()' },
})
export class TextEmojisDirective {
  private readonly field = inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;
  private readonly emojis = inject(ChatEmojiService);

  protected onInput({ isComposing, inputType = '' }: Partial<InputEvent>): void {
    // Who takes an emoji back wants the emoticon.
    if (!isComposing && !inputType.startsWith('history')) this.rewrite();
  }

  protected rewrite(): void {
    const { value: text, selectionEnd } = this.field;
    const rewritten = this.emojis.replaceTextWithEmojis(text);
    if (rewritten === text) return;

    let start = 0;
    while (text[start] === rewritten[start]) start++;
    let kept = 0;
    while (kept < Math.min(text.length, rewritten.length) - start && text.at(-1 - kept) === rewritten.at(-1 - kept))
      kept++;
    const caret = this.emojis.replaceTextWithEmojis(text.slice(0, selectionEnd ?? undefined)).length;
    this.field.setSelectionRange(start, text.length - kept);
    editor.execCommand('insertText', false, rewritten.slice(start, rewritten.length - kept));
    this.field.setSelectionRange(caret, caret);
  }
}
