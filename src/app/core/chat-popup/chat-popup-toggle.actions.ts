import { createActionGroup, emptyProps } from '@ngrx/store';

/** The two events of the chat popup that the toolbar raises too; the chat feature answers them. */
export const ChatPopupToggleActions = createActionGroup({
  source: 'Chat Popup',
  events: {
    Open: emptyProps(),
    Close: emptyProps(),
  },
});
