import { injectDrafts } from '@core/drafts/drafts';

/** The codes being typed, by the challenge's id. The one called "found" is tried on all challenges. */
export const injectCodeDrafts = () => injectDrafts<string, number | 'found'>('codes');
