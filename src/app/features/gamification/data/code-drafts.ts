import { injectDrafts } from '@core/data/drafts/drafts';

/** The challenge that a code is submitted for, by its id. 'found': all challenges of the module. */
export type CodeTarget = number | 'found';

/** The codes that the user has entered, but not submitted yet. */
export const injectCodeDrafts = () => injectDrafts<string, CodeTarget>('codes');
