import { injectDrafts } from '@core/drafts/drafts';
import type { TaggedPerson } from '@shared/tagging/mentions';

export interface PostDraft {
  /** HTML. */
  text: string;
  /** Those picked for a mention. */
  people: readonly TaggedPerson[];
  /** The address of a photo that has been uploaded. */
  photo: string | null;
}

/** By the post that is edited. A new one goes by its module and the words that it starts with. */
export const injectPostDrafts = () => injectDrafts<PostDraft, string | number>('posts');
