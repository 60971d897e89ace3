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
  /** The newest visible post's id when this new post was sent. Absent if the draft has changed since. */
  sentAfter?: number;
}

/** Drafts of posts, by the post's id. A new post is identified by its module and its initial text. */
export const injectPostDrafts = () => injectDrafts<PostDraft, string | number>('posts');

/** Whether the server has stored a new post whose response was lost. */
export function isPosted({ text, people, sentAfter }: PostDraft, ownPosts: readonly FeedPost[]): boolean {
  if (sentAfter === undefined) return false;
  const sent = transformDataToHtml(text, people);
  return ownPosts.some((post) => post.id > sentAfter && isSameText(post.text, sent));
}
