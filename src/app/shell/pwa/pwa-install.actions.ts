import { createActionGroup, emptyProps } from '@ngrx/store';

export const PwaInstallActions = createActionGroup({
  source: 'Pwa Install',
  events: { 'Go to Web Version': emptyProps() },
});
