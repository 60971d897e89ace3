import { injectDrafts } from '@core/drafts/drafts';

/** By challenge. A found code is tried on them all. */
export const injectCodeDrafts = () => injectDrafts<string, number | 'found'>('codes');
