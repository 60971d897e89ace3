/** An action that an organiser has attached to a menu entry, a widget, an info page or an event trigger. */
export interface AppAction {
  id: number;
  /** One of `ActionModel.ActionEnum`; the server may send kinds that this app does not know. */
  action: string;
  /** An id, a URL or a message, depending on the kind. */
  value: string;
}
