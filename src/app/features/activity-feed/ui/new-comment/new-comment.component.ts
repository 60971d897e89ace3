import { Component, input, model, output, viewChild, type ElementRef } from '@angular/core';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { GrowingDirective } from '@shared/forms/growing.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import type { TaggedPerson } from '@shared/tagging/mentions';
import { TaggableInputDirective } from '@shared/tagging/taggable-input.directive';
import { EMPTY_DRAFT, type CommentDraft } from '../../data/comment-draft';

/** A comment field. Its owner keeps the draft, empties it on sending and hands it back if that fails. */
@Component({
  selector: 'pv-activity-feed-new-comment',
  imports: [GrowingDirective, IonButton, PersonIconComponent, TaggableInputDirective, TranslatePipe],
  templateUrl: './new-comment.component.html',
  styleUrl: './new-comment.component.scss',
})
export class NewCommentComponent {
  readonly loggedInUser = input.required<PersonIdentity>();
  readonly draft = model<CommentDraft | undefined>();
  readonly placeholder = input('ACTIVITY_FEED_NEW_COMMENT_PLACEHOLDER');
  /** Without it the button is a glyph inside the field. */
  readonly buttonText = input<string>();

  readonly submitComment = output<CommentDraft>();

  private readonly textArea = viewChild.required<ElementRef<HTMLTextAreaElement>>('textArea');

  focus(): void {
    this.textArea().nativeElement.focus();
  }

  protected onInput(text: string): void {
    this.draft.update((draft = EMPTY_DRAFT) => ({ ...draft, text }));
  }

  // The draft may name people who were picked in another field.
  protected onTagChanges(people: TaggedPerson[]): void {
    this.draft.update((draft = EMPTY_DRAFT) => ({ ...draft, tags: [...new Set([...draft.tags, ...people])] }));
  }

  protected onSubmit(): void {
    const draft = this.draft();
    if (!draft?.text) return;
    this.submitComment.emit(draft);
    // At once, so that a second tap finds nothing to send.
    this.onInput('');
    this.focus();
  }
}
