import { DestroyRef, Directive, inject, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { fullName } from '@core/people/full-name';
import type { TaggedPerson } from './mentions';
import { TaggingService } from './tagging.service';

/**
 * Opens the people picker when the user types "@" at the start of a word. Listens to `beforeinput`, because the
 * on-screen keyboards of phones don't report keys.
 */
@Directive({ host: { '(beforeinput)': 'onBeforeInput($event)', '(focusout)': 'copyTextToSearch?.()' } })
export abstract class TaggableBaseDirective {
  /** All people selected in this field so far, even if the text no longer mentions them. */
  readonly tagChanges = output<TaggedPerson[]>();
  protected tags: TaggedPerson[] = [];
  /**
   * Copies the text after "@" to the picker's search field. Called when the picker takes the focus from this field. On
   * a slow phone, the picker may open late, and the user may have continued typing here.
   */
  protected copyTextToSearch?: () => void;

  private readonly destroyRef = inject(DestroyRef);
  private readonly tagging = inject(TaggingService);

  protected abstract anchor(): Element;
  protected abstract textBeforeCaret(): string;
  /** Focuses the field and inserts the text at the caret, replacing the `replacedLength` characters before it. */
  protected abstract insertText(text: string, replacedLength: number): void;

  protected onBeforeInput(event: InputEvent): void {
    const before = this.textBeforeCaret();
    // "@" may directly follow a Thai, Chinese, Japanese or Korean character, or a full-width punctuation mark, because
    // people often type no space there.
    const startsWord = /(?:^|[ \u0e00-\u0e7f\u3000-\ud7ff\uff01-\uff65])$/.test(before);
    if (event.data !== '@' || this.copyTextToSearch || !startsWord) return;

    const textAfterAt = () => {
      const text = this.textBeforeCaret();
      return text.startsWith(`${before}@`) ? text.slice(before.length + 1) : '';
    };
    const search = new FormControl<string | null>(null);
    this.copyTextToSearch = () => search.setValue(textAfterAt());
    this.tagging
      .openTaggingList(this.anchor(), search)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((person) => {
        this.copyTextToSearch = undefined;
        const typedText = textAfterAt();
        // If nobody was selected, inserts the text from the picker's search field.
        this.insertText(person ? fullName(person) : (search.value ?? typedText), typedText.length);
        if (!person) return;
        this.tags = [...this.tags, person];
        this.tagChanges.emit(this.tags);
      });
  }
}
