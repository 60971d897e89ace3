import { Component, input, output, viewChild, type ElementRef } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { OutgoingMessagesComponent } from '@shared/outgoing-messages/outgoing-messages.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { TaggableInputDirective } from '@shared/tagging/taggable-input.directive';
import { injectCommentDrafts, type ThreadId } from '../../data/comment-drafts';

/** A comment field. Its text is stored as the thread's draft. */
@Component({
  selector: 'pv-activity-feed-new-comment',
  imports: [
    AutosizeDirective,
    IonButton,
    OutgoingMessagesComponent,
    PersonIconComponent,
    ReactiveFormsModule,
    TaggableInputDirective,
    TranslatePipe,
  ],
  templateUrl: './new-comment.component.html',
  styleUrl: './new-comment.component.scss',
  host: { '[attr.data-thread]': 'threadId()' },
})
export class NewCommentComponent {
  readonly loggedInUser = input.required<PersonIdentity>();
  readonly threadId = input.required<ThreadId>();
  readonly placeholder = input('ACTIVITY_FEED_NEW_COMMENT_PLACEHOLDER');
  /** If absent, the button is an icon inside the field. */
  readonly buttonText = input<string>();

  readonly submitComment = output();

  private readonly textArea = viewChild.required<ElementRef<HTMLTextAreaElement>>('textArea');
  protected readonly drafts = injectCommentDrafts();
  protected readonly text = new FormControl('', { nonNullable: true });

  constructor() {
    this.drafts.bindControl(this.text, this.threadId);
  }

  focus(): void {
    this.textArea().nativeElement.focus();
  }

  protected onSubmit(): void {
    this.submitComment.emit();
    this.focus();
  }
}
