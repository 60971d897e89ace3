import { injectMessageDrafts } from '@core/drafts/message-drafts';
import { escapeHtml } from '@core/html/escape-html';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';

/** The comments being written, by the post's id. */
export const injectCommentDrafts = () => injectMessageDrafts('comments');

export const commentToHtml = (text: string, people: readonly TaggedPerson[]) =>
  transformDataToHtml(escapeHtml(text), people);
