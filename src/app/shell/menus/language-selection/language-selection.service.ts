import { inject, Injector, Service } from '@angular/core';
import type { AppLanguage } from '@core/app/app-settings.model';
import { injectText } from '@core/app/i18n/text';
import { presentOverlay } from '@core/overlays/dialogs/present-overlay';
import { map, type Observable } from 'rxjs';

@Service()
export class LanguageSelectionService {
  private readonly injector = inject(Injector);
  private readonly text = injectText();

  /** Opens the dialog on subscription, and emits the selected language code, or `undefined` if the user cancels. */
  showLanguageSelectionDialog(languages: AppLanguage[], currentLanguage?: string): Observable<string | undefined> {
    const create = async () => {
      const { AlertController } = await import('@ionic/angular/alert-controller');
      return this.injector.get(AlertController).create({
        cssClass: ['pv-dialog', 'change-language-dialog'],
        header: this.text('I18N_SELECT_LANGUAGE_DIALOG_HEADER'),
        inputs: languages.map(({ language_code, title }) => ({
          type: 'radio',
          label: title,
          value: language_code,
          checked: language_code === currentLanguage,
        })),
        buttons: [
          { text: this.text('I18N_CANCEL_SELECT_LANGUAGE_DIALOG_HEADER'), role: 'cancel' },
          { text: this.text('I18N_CANCEL_SUBMIT_LANGUAGE_DIALOG_HEADER'), role: 'confirm' },
        ],
      });
    };
    return presentOverlay<{ values?: string }>(create, 'onWillDismiss').pipe(
      map(({ role, data }) => (role === 'confirm' ? data?.values : undefined)),
    );
  }
}
