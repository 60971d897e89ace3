import { injectDrafts } from '@core/data/drafts/drafts';

/** What a code is tried on: a challenge, by its id, or all of them. */
export type CodeTarget = number | 'found';

/** The codes being typed. */
export const injectCodeDrafts = () => injectDrafts<string, CodeTarget>('codes');
