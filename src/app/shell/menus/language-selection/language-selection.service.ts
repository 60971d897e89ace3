import { inject, Service } from '@angular/core';
import type { AppLanguage } from '@core/app-core/app-settings.model';
import { AlertController } from '@ionic/angular/alert-controller';
import { TranslateService } from '@ngx-translate/core';

@Service()
export class LanguageSelectionService {
  private readonly alerts = inject(AlertController);
  private readonly translate = inject(TranslateService);

  /** Resolves with the chosen language code, or with nothing when none was chosen. */
  async showLanguageSelectionDialog(languages: AppLanguage[], currentLanguage?: string): Promise<string | undefined> {
    const text = (key: string) => this.translate.instant(key) as string;
    const alert = await this.alerts.create({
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
    await alert.present();
    const { role, data } = await alert.onWillDismiss<{ values?: string }>();
    return role === 'confirm' ? data?.values : undefined;
  }
}
