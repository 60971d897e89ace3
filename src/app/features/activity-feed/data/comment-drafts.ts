import { escapeHtml } from '@core/content/html/escape-html';
import { injectMessageDrafts } from '@core/data/drafts/message-drafts';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';

export type ThreadId = number | string;

/**
 * Returns the id of a thread: the replies to the comment `commentId` or, without `commentId`, the comments on the post.
 */
export const threadIdOf = (postId: number, commentId?: number | null): ThreadId =>
  commentId ? `${postId} reply to ${commentId}` : postId;

export const injectCommentDrafts = () => injectMessageDrafts<ThreadId>('comments');

export const commentToHtml = (text: string, people: readonly TaggedPerson[]) =>
  transformDataToHtml(escapeHtml(text), people);

/** Whether the thread's comment field is on the screen. The user may have scrolled on, or opened another thread. */
export function isThreadInView(thread: ThreadId): boolean {
  const field = document.querySelector(`[data-thread="${thread}"]`);
  const view = field?.closest('pv-page')?.getBoundingClientRect();
  if (!field || !view) return false;
  const { top, bottom } = field.getBoundingClientRect();
  return bottom > view.top && top < view.bottom;
}
