import { inject, Injector, Service } from '@angular/core';
import type { AppLanguage } from '@core/app-core/app-settings.model';
import { presentOverlay } from '@core/dialogs/present-overlay';
import { TranslateService } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';

@Service()
export class LanguageSelectionService {
  private readonly injector = inject(Injector);
  private readonly translate = inject(TranslateService);

  /** Opens the dialog on subscription, and emits the chosen language code, or nothing. */
  showLanguageSelectionDialog(languages: AppLanguage[], currentLanguage?: string): Observable<string | undefined> {
    const text = (key: string) => this.translate.instant(key) as string;
    const create = async () => {
      const { AlertController } = await import('@ionic/angular/alert-controller');
      return this.injector.get(AlertController).create({
        cssClass: ['pv-dialog', 'change-language-dialog'],
        header: text('I18N_SELECT_LANGUAGE_DIALOG_HEADER'),
        inputs: languages.map(({ language_code, title }) => ({
          type: 'radio',
          label: title,
          value: language_code,
          checked: language_code === currentLanguage,
        })),
        buttons: [
          { text: text('I18N_CANCEL_SELECT_LANGUAGE_DIALOG_HEADER'), role: 'cancel' },
          { text: text('I18N_CANCEL_SUBMIT_LANGUAGE_DIALOG_HEADER'), role: 'confirm' },
        ],
      });
    };
    return presentOverlay<{ values?: string }>(create, 'onWillDismiss').pipe(
      map(({ role, data }) => (role === 'confirm' ? data?.values : undefined)),
    );
  }
}
