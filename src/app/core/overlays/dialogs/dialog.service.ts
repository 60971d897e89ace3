import { inject, Injector, Service } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { isComposing } from '@core/util/text/is-composing';
import type { AlertOptions } from '@ionic/core/components';
import { filter, map, share, type Observable } from 'rxjs';
import { presentOverlay, type Dismissal } from './present-overlay';

/** Each string is a translation key or plain text, never markup. */
interface DialogOptions {
  title?: string;
  subtitle?: string;
  message?: string;
  confirmText?: string;
  cancelText?: string;
  translateParams?: Record<string, unknown>;
  /** False if only the dialog's buttons can close it. */
  backdropDismiss?: boolean;
}

interface PromptField {
  name: string;
  label: string;
  value?: string;
  isPassword?: boolean;
  /** Called with the text on each change, and without an argument when the user cancels the dialog in any way. */
  onChange?: (typed?: string) => void;
}

type Translate = (key: string) => string;

/**
 * Blocking dialogs. Each opens on subscription. Unsubscribing closes a confirmation or prompt, but a message stays
 * until the user closes it. To open a component, use `OverlayService`.
 */
@Service()
export class DialogService {
  private readonly injector = inject(Injector);
  private readonly text = injectText();

  showError(options: Pick<DialogOptions, 'message' | 'translateParams'> = {}): Observable<Dismissal> {
    const { message = 'DIALOG_ERROR_MESSAGE', translateParams } = options;
    return this.showMessage({ title: 'DIALOG_ERROR_TITLE', message, confirmText: 'DIALOG_ERROR_OK', translateParams });
  }

  showSuccess(options: Pick<DialogOptions, 'title' | 'message' | 'translateParams'> = {}): Observable<Dismissal> {
    const { title = 'DIALOG_SUCCESS_TITLE', message = 'DIALOG_SUCCESS_MESSAGE', translateParams } = options;
    return this.showMessage({ title, message, confirmText: 'DIALOG_SUCCESS_OK', translateParams });
  }

  /** Shows a message with one button. */
  showMessage(options: DialogOptions & { title: string; message: string; confirmText: string }): Observable<Dismissal> {
    return this.showAlert(options, (text) => ({
      header: text(options.title),
      message: text(options.message),
      buttons: [{ text: text(options.confirmText) }],
    })).pipe(share({ resetOnRefCountZero: false }));
  }

  /** Emits true when confirmed; completes without a value otherwise. */
  showConfirm(options: Omit<DialogOptions, 'subtitle'> = {}): Observable<true> {
    const { title = 'DIALOG_CONFIRM_TITLE', message = 'DIALOG_CONFIRM_MESSAGE' } = options;
    return this.showAlert(options, (text) => ({
      header: text(title),
      message: text(message),
      buttons: [
        { text: text(options.cancelText ?? 'DIALOG_CONFIRM_CANCEL'), role: 'cancel' },
        { text: text(options.confirmText ?? 'DIALOG_CONFIRM_OK'), role: 'delete' },
      ],
    })).pipe(
      filter(({ role }) => role === 'delete'),
      map(() => true as const),
    );
  }

  /** Emits the password when confirmed; completes without a value otherwise. */
  showPasswordConfirm(options: DialogOptions = {}): Observable<string> {
    const { title = 'CONFIRM_PASSWORD_TITLE', subtitle = 'CONFIRM_PASSWORD_SUBTITLE' } = options;
    const field = { name: 'password', label: options.message ?? 'CONFIRM_PASSWORD_LABEL', isPassword: true };
    return this.showPrompt({ ...options, title, subtitle, field });
  }

  /** Prompts for one line of text. Emits the text when confirmed; completes without a value otherwise. */
  showPrompt(options: DialogOptions & { title: string; field: PromptField }): Observable<string> {
    const { name, value, isPassword, onChange } = options.field;
    return this.showAlert<{ values: Record<string, string> }>(options, (text) => {
      const label = text(options.field.label);
      const autocomplete = isPassword ? 'current-password' : 'off';
      const onInput = ({ target }: Event) => onChange?.((target as HTMLInputElement).value);
      const attributes = { 'aria-label': label, autocomplete, onKeyDown: confirmOnEnter, onInput };
      return {
        header: text(options.title),
        subHeader: options.subtitle && text(options.subtitle),
        inputs: [{ type: isPassword ? 'password' : 'text', name, value, placeholder: label, attributes }],
        buttons: [
          { text: text(options.cancelText ?? 'CANCEL'), role: 'cancel', handler: () => onChange?.() },
          { text: text(options.confirmText ?? 'CONFIRM'), role: 'confirm' },
        ],
      };
    }).pipe(
      filter(({ role }) => role === 'confirm'),
      map(({ data }) => data?.values[name] ?? ''),
    );
  }

  private showAlert<Data>(options: DialogOptions, describe: (text: Translate) => AlertOptions) {
    const { translateParams, backdropDismiss = true } = options;
    const text: Translate = (key) => key && this.text(key, translateParams);
    return presentOverlay<Data>(async () => {
      const { AlertController } = await import('@ionic/angular/alert-controller');
      return this.injector.get(AlertController).create({ ...describe(text), backdropDismiss, cssClass: 'pv-dialog' });
    }, 'onDidDismiss');
  }
}

/**
 * Confirms the dialog on Enter, or on a phone's "Go" key. Ionic ignores these keys, because its fields aren't in a
 * form.
 */
function confirmOnEnter(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || isComposing(event)) return;
  (event.target as Element).closest('ion-alert')?.querySelector<HTMLElement>('.alert-button-role-confirm')?.click();
}
