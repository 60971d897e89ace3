import { injectDrafts } from '@core/data/drafts/drafts';
import { isSameText } from '@core/data/drafts/outgoing-message';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';
import type { FeedPost } from './feed-post.model';

export interface PostDraft {
  /** HTML. */
  text: string;
  /** The mentioned people. */
  people: readonly TaggedPerson[];
  /** The URL of an uploaded photo. */
  photo: string | null;
  /**
   * For a new post that has been sent: the id of the newest post in the list at that time. Absent if the draft has
   * changed since.
   */
  sentAfter?: number;
}

/** Drafts of posts, keyed by the post's id. The key of a new post contains its module and its initial text. */
export const injectPostDrafts = () => injectDrafts<PostDraft, string | number>('posts');

/** Whether the server has stored a new post whose response was lost. */
export function isPosted({ text, people, sentAfter }: PostDraft, ownPosts: readonly FeedPost[]): boolean {
  if (sentAfter === undefined) return false;
  const sent = transformDataToHtml(text, people);
  return ownPosts.some((post) => post.id > sentAfter && isSameText(post.text ?? '', sent));
}
