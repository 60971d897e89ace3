import { injectDrafts } from '@core/data/drafts/drafts';

/** What a code is submitted for: the id of one challenge, or "found" for all challenges of the module. */
export type CodeTarget = number | 'found';

/** The codes that the user has entered, but not submitted yet. */
export const injectCodeDrafts = () => injectDrafts<string, CodeTarget>('codes');
