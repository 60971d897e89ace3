import { Component, inject, input } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import type { AppLanguage } from '@core/app/app-settings.model';
import { exhaustMap, filter, Subject } from 'rxjs';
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
  private readonly tapped = new Subject<void>();

  readonly itemLabel = input.required<string>();
  readonly languages = input.required<AppLanguage[]>();
  readonly currentLanguage = input<string>();
  readonly languageChange = outputFromObservable(
    this.tapped.pipe(
      exhaustMap(() => this.dialog.showLanguageSelectionDialog(this.languages(), this.currentLanguage())),
      filter(Boolean),
    ),
  );

  protected showDialog(): void {
    this.tapped.next();
  }
}
