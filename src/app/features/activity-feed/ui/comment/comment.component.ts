import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { StableLabelDirective } from '@shared/directives/stable-label.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { DateRelativePipe } from '@shared/pipes/date-relative.pipe';
import type { FeedComment } from '../../data/feed-post.model';
import { allowedPostElements } from '../allowed-post-elements';
import { isSelectingText } from '../is-selecting-text';

/** A comment on a post, or a reply to a comment. */
@Component({
  selector: 'pv-activity-feed-comment',
  imports: [
    CompileHtmlDirective,
    DateRelativePipe,
    PersonIconComponent,
    PersonNameComponent,
    StableLabelDirective,
    TranslatePipe,
  ],
  templateUrl: './comment.component.html',
  styleUrl: './comment.component.scss',
  host: { '(click)': 'onRowClick($event)' },
})
export class CommentComponent {
  readonly comment = input.required<FeedComment>();
  readonly viewerId = input<number>();
  readonly showActions = input(false);
  /** The number of replies. If absent, the comment has no reply button. */
  readonly replyCount = input<number>();
  readonly beingRepliedTo = input(false);
  readonly likeBusy = input(false);
  readonly moderated = input(false);

  readonly commentLikeToggle = output();
  readonly commentReplyClick = output();
  readonly commentClick = output<Event>();

  protected readonly allowedElements = allowedPostElements();
  protected readonly liked = computed(() => this.comment().likes.some((id) => id === this.viewerId()));

  // Ignores clicks on the comment's text, but lets them bubble, because a listener on the document opens links in the
  // text.
  protected onRowClick(event: Event): void {
    if (!isSelectingText() && !(event.target as Element).closest('.comment__text, button'))
      this.commentClick.emit(event);
  }
}
