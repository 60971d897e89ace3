import { inject, Service } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { AppSettings } from '@core/app/app-settings.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { StorageService } from '@core/device/storage/storage.service';
import { MODAL_IDS } from '@core/overlays/dialogs/modal-ids';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { filter, firstValueFrom, map, merge, of, skip, switchMap, take, tap, type Observable } from 'rxjs';
import { getProfileUpdate, type PrivacySettings } from '../data/legal/privacy-settings';
import { TosApiService } from '../data/legal/tos-api.service';

/** Opens the dialogs for terms, privacy and cookies. Unsubscribing from a returned observable closes its dialog. */
@Service()
export class TosDialogService {
  private readonly api = inject(TosApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly overlays = inject(OverlayService);
  private readonly storage = inject(StorageService);

  /**
   * Emits true if the user has accepted the terms, now or earlier, and false if they decline. If the terms failed to
   * load and the user closed the dialog, the dialog opens again once the terms load. Fails if the server doesn't
   * respond.
   */
  checkAndShowDialog(app: AppSettings, person: AuthenticatedPerson): Observable<boolean> {
    return this.api
      .hasAccepted(app.url_name)
      .pipe(switchMap((agreed) => (agreed ? of(true) : this.showDialogs(app, person))));
  }

  /**
   * Resolves to true if the user accepts the terms, to false if they decline, and to `undefined` if they only close the
   * dialog.
   */
  showTosDialog(appUrl: string): Promise<boolean | undefined> {
    return firstValueFrom(this.openTosDialog(appUrl));
  }

  showPrivacySettingsDialog(
    app: AppSettings,
    loggedInUser: AuthenticatedPerson,
    useDefaults = true,
  ): Observable<PrivacySettings | undefined> {
    return this.overlays.openModal({
      component: () =>
        import('./privacy-settings-dialog.component').then((file) => file.PrivacySettingsDialogComponent),
      inputs: { app, loggedInUser, useDefaults },
      label: 'PRIVACY_SETTINGS_DIALOG_TITLE',
      cssClass: 'pv-modal-fit',
      backdropDismiss: false,
    });
  }

  showCookieNotice(): Promise<undefined> {
    return firstValueFrom(
      this.overlays.openModal({
        component: () =>
          import('./cookie-notice-dialog/cookie-notice-dialog.component').then(
            (file) => file.CookieNoticeDialogComponent,
          ),
        label: 'COOKIE_NOTICE_TITLE',
        backdropDismiss: false,
      }),
    );
  }

  private openTosDialog(appUrl: string): Observable<boolean | undefined> {
    return this.overlays.openModal({
      component: () => import('./tos-dialog/tos-dialog.component').then((file) => file.TosDialogComponent),
      inputs: { appUrl },
      label: 'TOS_DIALOG_TITLE_HIDING_PP',
      id: MODAL_IDS.TosDialog,
      backdropDismiss: false,
    });
  }

  private showDialogs(app: AppSettings, person: AuthenticatedPerson): Observable<boolean> {
    const choosePrivacy$ = this.showPrivacySettingsDialog(app, person).pipe(
      tap((settings) => {
        if (!settings) return;
        this.authentication.dispatch(
          AuthenticationActions.patchAuthenticatedPerson({ patch: getProfileUpdate(settings) }),
        );
      }),
      map(() => true),
    );
    const key = `${app.url_name}-terms-accepted`;
    const acceptedInOtherTab$ = this.storage.watch(key).pipe(
      skip(1),
      switchMap(() => this.readRetry.retryUntilSuccess(this.api.hasAccepted(app.url_name), () => false)),
      filter(Boolean),
      map(() => 'elsewhere' as const),
    );
    return merge(this.openTosDialog(app.url_name), acceptedInOtherTab$).pipe(
      take(1),
      switchMap((accepted) => {
        if (accepted === undefined)
          return this.whenReadable(app.url_name).pipe(switchMap(() => this.checkAndShowDialog(app, person)));
        if (accepted !== true) return of(accepted === 'elsewhere');
        this.storage.setStorageItem(key, Date.now());
        return choosePrivacy$;
      }),
    );
  }

  /**
   * Retries until the terms have loaded, then emits. The dialog can then open again for a user who closed it because
   * the terms had failed to load.
   */
  private whenReadable(appUrl: string): Observable<unknown> {
    return this.readRetry.nextAttempt(undefined, 1).pipe(
      switchMap(() => this.readRetry.retryUntilSuccess(this.api.get(appUrl), () => undefined)),
      filter(Boolean),
    );
  }
}
