import { Directive, ElementRef, inject } from '@angular/core';
import { ChatEmojiService } from './chat-emoji.service';

/**
 * `document`, with a type in which `execCommand` isn't deprecated. Browsers still support this method, and any other
 * way to insert text would break the browser's Undo.
 */
const editor: { execCommand(command: 'insertText', showUi: false, text: string): boolean } = document;

/** Replaces emoticons with emoji while the user types, except during IME composition. */
@Directive({
  selector: 'input[pvTextEmojis], textarea[pvTextEmojis]',
  host: { '(input)': 'onInput($event)', '(compositionend)': 'replaceEmoticons()' },
})
export class TextEmojisDirective {
  private readonly field = inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;
  private readonly emojis = inject(ChatEmojiService);

  protected onInput({ isComposing, inputType = '' }: Partial<InputEvent>): void {
    // After an Undo, keeps the emoticon, because the user has just restored it.
    if (!isComposing && !inputType.startsWith('history')) this.replaceEmoticons();
  }

  protected replaceEmoticons(): void {
    const { value: text, selectionEnd } = this.field;
    const rewritten = this.emojis.replaceTextWithEmojis(text);
    if (rewritten === text) return;

    let prefixLength = 0;
    while (text[prefixLength] === rewritten[prefixLength]) prefixLength++;
    let suffixLength = 0;
    while (
      suffixLength < Math.min(text.length, rewritten.length) - prefixLength &&
      text.at(-1 - suffixLength) === rewritten.at(-1 - suffixLength)
    )
      suffixLength++;
    const caret = this.emojis.replaceTextWithEmojis(text.slice(0, selectionEnd ?? undefined)).length;
    this.field.setSelectionRange(prefixLength, text.length - suffixLength);
    editor.execCommand('insertText', false, rewritten.slice(prefixLength, rewritten.length - suffixLength));
    this.field.setSelectionRange(caret, caret);
  }
}
