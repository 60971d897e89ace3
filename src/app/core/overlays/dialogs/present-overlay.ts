import { failFast } from '@core/device/scripts/import-script';
import { isComposing } from '@core/util/text/is-composing';
import { Observable } from 'rxjs';

export interface Dismissal<Data = unknown> {
  data?: Data;
  role?: string;
}

/** What Ionic's modals, popovers and alerts have in common. */
export interface IonicOverlay extends Pick<HTMLElement, 'addEventListener' | 'querySelector' | 'remove'> {
  focusTrap?: boolean;
  /** Takes the focus as it opens. */
  keyboardClose?: boolean;
  present(): Promise<void>;
  dismiss(data?: unknown): Promise<boolean>;
  onWillDismiss(): Promise<Dismissal>;
  onDidDismiss(): Promise<Dismissal>;
}

// In an input method, Escape takes a choice back. Ionic would close the overlay, with all that was typed.
window.addEventListener('keydown', (key) => key.key === 'Escape' && isComposing(key) && key.stopPropagation(), true);

/**
 * Shows an overlay for as long as the stream is followed, and emits how it was dismissed.
 * One that is still being created when the follower leaves is never shown.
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
      // Ionic takes the focus away even for one that is to leave it, and with it what an input method has half written.
      const field = overlay.focusTrap === false ? document.activeElement : null;
      if (field instanceof HTMLElement) {
        field.blur = () => undefined;
        overlay.addEventListener('willPresent', () => Reflect.deleteProperty(field, 'blur'), { once: true });
        // Somebody may have begun to write while its code was on the way.
        if (field.matches(':read-write')) overlay.keyboardClose = false;
      }
      await overlay.present();
      // Ionic gives the focus to the frame, even if somebody has begun to type in the field.
      overlay.querySelector<HTMLElement>('.alert-input, .pv-first-focus')?.focus();
      // Ionic does nothing if it is closing already.
      subscriber.add(() => void overlay.dismiss());
    };
    show().catch((error: unknown) => subscriber.error(error));
  });
}
