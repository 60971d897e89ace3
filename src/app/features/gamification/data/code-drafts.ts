import { injectDrafts } from '@core/data/drafts/drafts';

/** What a code is submitted for: one challenge, by its id, or "found" for all challenges of the module. */
export type CodeTarget = number | 'found';

/** The codes that the user has entered, but not submitted yet. */
export const injectCodeDrafts = () => injectDrafts<string, CodeTarget>('codes');
