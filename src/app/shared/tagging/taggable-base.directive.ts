import { DestroyRef, Directive, inject, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { fullName } from '@core/people/full-name';
import type { TaggedPerson } from './mentions';
import { TaggingService } from './tagging.service';

/**
 * A text field in which an at sign at the start of a word opens the people picker. It watches what is inserted and not
 * the keys, which a phone's keyboard does not report.
 */
@Directive({ host: { '(beforeinput)': 'onBeforeInput($event)', '(focusout)': 'handOver?.()' } })
export abstract class TaggableBaseDirective {
  /** Everyone chosen in this field so far, whether or not the text still names them. */
  readonly tagChanges = output<TaggedPerson[]>();
  protected tags: TaggedPerson[] = [];
  /**
   * Called when the field loses the focus to the picker, which on a slow phone opens late. It puts what has been typed
   * behind the "@" by then into the picker's search.
   */
  protected handOver?: () => void;

  private readonly destroyRef = inject(DestroyRef);
  private readonly tagging = inject(TaggingService);

  protected abstract anchor(): Element;
  protected abstract textBeforeCaret(): string;
  /** Gives the field the focus back, and types the text in place of as many characters before the caret. */
  protected abstract type(text: string, replaced: number): void;

  protected onBeforeInput(event: InputEvent): void {
    const before = this.textBeforeCaret();
    // Thai, Chinese, Japanese and Korean texts have no blank there, nor behind their wide commas.
    const startsWord = /(?:^|[ \u0e00-\u0e7f\u3000-\ud7ff\uff01-\uff65])$/.test(before);
    if (event.data !== '@' || this.handOver || !startsWord) return;

    const typedBehind = () => {
      const text = this.textBeforeCaret();
      return text.startsWith(`${before}@`) ? text.slice(before.length + 1) : '';
    };
    const search = new FormControl<string | null>(null);
    this.handOver = () => search.setValue(typedBehind());
    this.tagging
      .openTaggingList(this.anchor(), search)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((person) => {
        this.handOver = undefined;
        const typed = typedBehind();
        // If nobody was chosen, the words from the search go into the text.
        this.type(person ? fullName(person) : (search.value ?? typed), typed.length);
        if (!person) return;
        this.tags = [...this.tags, person];
        this.tagChanges.emit(this.tags);
      });
  }
}
