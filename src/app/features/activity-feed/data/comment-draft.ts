import { escapeHtml } from '@core/html/escape-html';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';

/** What a comment field holds: plain text, and the people picked while typing it. */
export interface CommentDraft {
  text: string;
  tags: TaggedPerson[];
}

export const EMPTY_DRAFT: CommentDraft = { text: '', tags: [] };

export function draftToHtml({ text, tags }: CommentDraft): string {
  return transformDataToHtml(escapeHtml(text), tags);
}

/** Puts a text that could not be sent before whatever has been typed since. */
export function restoreDraft(unsent: CommentDraft, typed = EMPTY_DRAFT): CommentDraft {
  return { text: [unsent.text, typed.text].filter(Boolean).join('\n'), tags: [...unsent.tags, ...typed.tags] };
}
