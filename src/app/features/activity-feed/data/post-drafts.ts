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

/** The posts being written, by their id. A new one is named by its module and the words that it starts with. */
export const injectPostDrafts = () => injectDrafts<PostDraft, string | number>('posts');
