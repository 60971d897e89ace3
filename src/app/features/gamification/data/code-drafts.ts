import { injectDrafts } from '@core/drafts/drafts';

/** What a code is tried on: a challenge, by its id, or all of them. */
export type CodeTarget = number | 'found';

/** The codes being typed. */
export const injectCodeDrafts = () => injectDrafts<string, CodeTarget>('codes');
