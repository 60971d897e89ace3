import { DestroyRef, Directive, inject, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { delay } from 'rxjs';
import type { TaggedPerson } from './mentions';
import { TaggingService } from './tagging.service';

/**
 * A text field in which an at sign at the start of a word opens the people picker.
 * It watches what is inserted and not the keys, which a phone's keyboard does not report.
 */
@Directive({ host: { '(beforeinput)': 'onBeforeInput($event)' } })
export abstract class TaggableBaseDirective {
  /** Everyone chosen in this field so far, whether or not the text still names them. */
  readonly tagChanges = output<TaggedPerson[]>();
  protected tags: TaggedPerson[] = [];

  private readonly destroyRef = inject(DestroyRef);
  private readonly tagging = inject(TaggingService);

  protected abstract anchor(): Element;
  protected abstract textBeforeCaret(): string;
  /** Gives the field the focus back, and types the text behind the at sign. */
  protected abstract type(text: string): void;

  protected onBeforeInput(event: InputEvent): void {
    if (event.data !== '@' || !/(?:^| )$/.test(this.textBeforeCaret())) return;
    this.tagging
      .openTaggingList(this.anchor())
      // The popover holds on to the focus until it has closed.
      .pipe(delay(0), takeUntilDestroyed(this.destroyRef))
      .subscribe((person) => {
        this.type(person ? `${person.first_name} ${person.last_name}` : '');
        if (!person) return;
        this.tags = [...this.tags, person];
        this.tagChanges.emit(this.tags);
      });
  }
}
