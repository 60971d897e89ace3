import { failFast } from '@core/device/scripts/import-script';
import { isComposing } from '@core/util/text/is-composing';
import { Observable } from 'rxjs';

export interface Dismissal<Data = unknown> {
  data?: Data;
  role?: string;
}

/** The common interface of Ionic's modals, popovers and alerts. */
export interface IonicOverlay extends Pick<HTMLElement, 'addEventListener' | 'querySelector' | 'remove'> {
  focusTrap?: boolean;
  /** Whether the overlay removes the focus from the page's field as it opens. */
  keyboardClose?: boolean;
  present(): Promise<void>;
  dismiss(data?: unknown): Promise<boolean>;
  onWillDismiss(): Promise<Dismissal>;
  onDidDismiss(): Promise<Dismissal>;
}

// While an input method is composing, Escape should only cancel the composition. Ionic would also close the overlay.
window.addEventListener('keydown', (key) => key.key === 'Escape' && isComposing(key) && key.stopPropagation(), true);

/**
 * Shows an overlay until it is dismissed or unsubscribed, and emits how it was dismissed. If the caller unsubscribes
 * while the overlay is being created, the overlay is never shown.
 */
export function presentOverlay<Data>(
  create: () => Promise<IonicOverlay>,
  moment: 'onWillDismiss' | 'onDidDismiss',
): Observable<Dismissal<Data>> {
  return new Observable((subscriber) => {
    const show = async () => {
      const overlay = await failFast(create);
      if (subscriber.closed) {
        overlay.remove();
        return;
      }
      void overlay[moment]().then((dismissal) => {
        subscriber.next(dismissal as Dismissal<Data>);
        subscriber.complete();
      });
      // An overlay without a focus trap must not take the focus from a field, because this would also cancel an input
      // method's composition. Ionic calls the field's `blur` anyway, so this disables `blur` until the overlay opens.
      const field = overlay.focusTrap === false ? document.activeElement : null;
      if (field instanceof HTMLElement) {
        field.blur = () => undefined;
        overlay.addEventListener('willPresent', () => Reflect.deleteProperty(field, 'blur'), { once: true });
        // Keeps the focus in a text field, because the user may have begun to type while the overlay's code was
        // loading.
        if (field.matches(':read-write')) overlay.keyboardClose = false;
      }
      await overlay.present();
      // Moves the focus to the dialog's own field, because Ionic focuses the dialog itself, even if the user has begun
      // to type.
      overlay.querySelector<HTMLElement>('.alert-input, .pv-first-focus')?.focus();
      // This also runs when the user has closed the overlay, but Ionic then ignores `dismiss`.
      subscriber.add(() => void overlay.dismiss());
    };
    show().catch((error: unknown) => subscriber.error(error));
  });
}
