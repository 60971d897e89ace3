import { Component, inject, input, output } from '@angular/core';
import type { AppLanguage } from '@core/app-core/app-settings.model';
import { LanguageSelectionService } from './language-selection.service';

@Component({
  selector: 'pv-language-selection',
  template: `
    <button type="button" class="pv-menu-row" aria-haspopup="dialog" (click)="showDialog()">
      <span class="material-icons" aria-hidden="true">language</span>
      {{ itemLabel() }}
    </button>
  `,
})
export class LanguageSelectionComponent {
  private readonly dialog = inject(LanguageSelectionService);

  readonly itemLabel = input.required<string>();
  readonly languages = input.required<AppLanguage[]>();
  readonly currentLanguage = input<string>();
  readonly languageChange = output<string>();

  protected async showDialog(): Promise<void> {
    const code = await this.dialog.showLanguageSelectionDialog(this.languages(), this.currentLanguage());
    if (code) this.languageChange.emit(code);
  }
}
