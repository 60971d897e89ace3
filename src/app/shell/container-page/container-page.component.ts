import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isTransientError } from '@core/api/http/http-status';
import { AppCoreApiService } from '@core/app/app-core-api.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { ContainerService } from '@core/app/environment/container.service';
import { I18nService } from '@core/app/i18n/i18n.service';
import { DeviceService } from '@core/device/native/device.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { TranslatePipe } from '@ngx-translate/core';
import { SplashScreenService } from '../start/splash-screen.service';
import { StatusBarService } from '../start/status-bar.service';
import { PROVIDER_BRANDING } from './provider-branding';

const EVENT_CODE = /^[a-z][a-z0-9]{2,19}$/;
/** Also removes spaces, which a copied code may contain. */
const toCode = (text: string) => text.toLowerCase().replace(/\s/g, '');

/** Asks the user for an event code if neither the URL nor the native build names an event. */
@Component({
  selector: 'pv-container-page',
  imports: [TranslatePipe],
  templateUrl: './container-page.component.html',
  styleUrl: './container-page.component.scss',
})
export class ContainerPageComponent {
  private readonly api = inject(AppCoreApiService);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly container = inject(ContainerService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly device = inject(DeviceService);
  private readonly dialogs = inject(DialogService);
  private readonly i18n = inject(I18nService);
  private readonly rootStyle = document.documentElement.style;

  protected readonly code = signal('');
  protected readonly loading = signal(false);
  protected readonly logo = signal<string | undefined>(undefined);
  protected readonly canSubmit = computed(() => EVENT_CODE.test(this.code()) && !this.loading());

  constructor() {
    inject(SplashScreenService).hide();
    inject(StatusBarService).initialise();
    this.container.resetApp();
    void this.applyProviderBranding();
  }

  protected onInput(field: HTMLInputElement): void {
    const { value, selectionEnd } = field;
    const code = toCode(value);
    if (code !== value) {
      const caret = toCode(value.slice(0, selectionEnd ?? undefined)).length;
      field.value = code;
      field.setSelectionRange(caret, caret);
    }
    this.code.set(code);
  }

  protected submit(event: Event, field: HTMLInputElement): void {
    event.preventDefault();
    if (!this.canSubmit()) return;
    this.loading.set(true);
    this.api
      .getAppSettings(this.code())
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        // Uses the event's name from the server's response, because the entered code may be an alias.
        next: ({ url_name }) => {
          this.container.setApp(url_name);
          // In a native app, replaces this page in the history, so that Android's Back button closes the app.
          // Otherwise, Back would reopen this page, which forgets the selected event.
          const extras = { replaceUrl: this.device.isNative() };
          this.appCore.dispatch(NavigationActions.goToPage({ urlSegments: [url_name], extras }));
        },
        error: (error: unknown) => {
          this.loading.set(false);
          const message = isTransientError(error) ? undefined : 'CONTAINER_EVENT_NOT_FOUND';
          this.dialogs.showError({ message }).subscribe(() => field.focus());
        },
      });
  }

  private async applyProviderBranding(): Promise<void> {
    const provider = await this.device.getProvider();
    const branding = PROVIDER_BRANDING.find(({ names }) => names.includes(provider));
    if (!branding) return;
    this.logo.set(branding.logo);
    this.i18n.useLanguage(branding.defaultLanguage);
    this.rootStyle.setProperty('--container-primary-color', branding.primaryColor);
    this.rootStyle.setProperty('--container-secondary-color', branding.secondaryColor);
    this.rootStyle.setProperty('--container-text-color', branding.textColor);
  }
}
