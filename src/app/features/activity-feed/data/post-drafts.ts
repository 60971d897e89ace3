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
  /** Set once a new post is sent unchanged: the id of the newest visible post before it. */
  sentAfter?: number;
}

/** Drafts of posts, by the post's id. A new post is identified by its module and its initial text. */
export const injectPostDrafts = () => injectDrafts<PostDraft, string | number>('posts');

/** Whether the server has stored a new post whose response was lost. */
export function isPosted({ text, people, sentAfter }: PostDraft, mine: readonly FeedPost[]): boolean {
  if (sentAfter === undefined) return false;
  const sent = transformDataToHtml(text, people);
  return mine.some((post) => post.id > sentAfter && isSameText(post.text, sent));
}
