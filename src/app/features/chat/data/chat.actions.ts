import { createActionGroup, props } from '@ngrx/store';

export const ChatActions = createActionGroup({
  source: 'Chat',
  events: {
    'Open Chat': props<{ personId: number }>(),
  },
});
