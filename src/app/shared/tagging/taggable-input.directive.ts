import { Directive, ElementRef, inject } from '@angular/core';
import { TaggableBaseDirective } from './taggable-base.directive';

/** Mentions in a native input or textarea. On sending, pass its text and the last `tagChanges` to `transformDataToHtml`. */
@Directive({ selector: 'input[pvTaggableInput], textarea[pvTaggableInput]' })
export class TaggableInputDirective extends TaggableBaseDirective {
  private readonly field = inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;
  private atSignIndex = 0;

  protected anchor(): Element {
    return this.field.parentElement ?? this.field;
  }

  protected textBeforeCaret(): string {
    this.atSignIndex = this.field.selectionStart ?? 0;
    return this.field.value.slice(0, this.atSignIndex);
  }

  protected type(text: string): void {
    this.field.focus();
    if (!text) return;
    // Letters that were typed before the picker had opened were meant for its search, and give way to the name.
    const start = this.atSignIndex + 1;
    this.field.setRangeText(text, start, Math.max(start, this.field.selectionEnd ?? 0), 'end');
    this.field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
