import { injectDrafts } from '@core/data/drafts/drafts';
import { isSameText } from '@core/data/drafts/outgoing-message';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';
import type { FeedPost } from './feed-post.model';

export interface PostDraft {
  /** HTML. */
  text: string;
  /** Those picked for a mention. */
  people: readonly TaggedPerson[];
  /** The address of a photo that has been uploaded. */
  photo: string | null;
  /** Of a new post that has been sent as it stands: the newest post on show before it. */
  sentAfter?: number;
}

/** The posts being written, by their id. A new one is named by its module and the words that it starts with. */
export const injectPostDrafts = () => injectDrafts<PostDraft, string | number>('posts');

/** Whether the server has a new post after all: its answer may have come when the page was gone. */
export function isPosted({ text, people, sentAfter }: PostDraft, mine: readonly FeedPost[]): boolean {
  if (sentAfter === undefined) return false;
  const sent = transformDataToHtml(text, people);
  return mine.some((post) => post.id > sentAfter && isSameText(post.text, sent));
}
