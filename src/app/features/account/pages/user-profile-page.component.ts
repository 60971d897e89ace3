import { Component, computed, DestroyRef, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { IonContent } from '@ionic/angular/ion-content';
import type { CanComponentDeactivate } from '@shared/page-hooks/can-deactivate.guard';
import { isReloading } from '@shared/page-hooks/is-reloading';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { defaultIfEmpty, tap, type Observable } from 'rxjs';
import { injectProfileDraft } from '../data/profile/profile-form';
import { UserProfileFacadeService } from '../data/profile/user-profile-facade.service';
import { UserProfilePageActions } from '../data/profile/user-profile.actions';
import { UserProfileFormComponent } from '../ui/user-profile-form/user-profile-form.component';

@Component({
  selector: 'pv-user-profile-page',
  imports: [IonContent, LoadStateComponent, UserProfileFormComponent],
  template: `
    @let state = page();
    @let me = person();
    <ion-content>
      @if (state.status === 'loaded' && me) {
        <pv-user-profile-form
          [person]="me"
          [customFields]="state.customFields"
          [socialInfo]="state.socialInfo"
          [peopleVisibility]="peopleVisibility()"
          [submitting]="isSaving()"
          [appName]="appName()"
          (submitForm)="save()"
        />
      } @else {
        <pv-load-state [status]="state.status" />
      }
    </ion-content>
  `,
  styles: `
    // When a field gets the focus, the browser scrolls it into view. The padding keeps it above the sticky Save bar.
    ion-content::part(scroll) {
      scroll-padding-block-end: 96px;
    }

    pv-load-state {
      min-block-size: 100%;
    }
  `,
  host: { 'data-late-heading': '' },
})
export class UserProfilePageComponent implements CanComponentDeactivate {
  private readonly dialogs = inject(DialogService);
  private readonly draft = injectProfileDraft();
  private readonly router = inject(Router);
  private readonly pendingActions = inject(PendingActions);
  private readonly profile = inject(UserProfileFacadeService);
  private readonly form = viewChild(UserProfileFormComponent);

  protected readonly appName = injectAppName();
  protected readonly peopleVisibility = inject(PEOPLE_VISIBILITY);
  protected readonly isSaving = computed(() => this.pendingActions.has(UserProfilePageActions.updateProfile));
  protected readonly page = toSignal(this.profile.getUserProfilePageState(), { requireSync: true });
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());

  readonly confirmsLogout = true;

  constructor() {
    this.profile.dispatch(UserProfilePageActions.enterPage());
    inject(DestroyRef).onDestroy(() => this.profile.dispatch(UserProfilePageActions.leavePage()));
  }

  canDeactivate(): boolean | Observable<boolean> {
    // A pending save continues after a navigation, but is cancelled by a logout. During a logout, `currentNavigation()`
    // is `null`.
    const isSafe = this.isSaving() && !!this.router.currentNavigation();
    const isUnsaved = !!this.draft.get('own') && !isSafe && !isReloading(this.router);
    const form = this.form();
    // Doesn't ask after the login session has ended, because nothing can be saved any more.
    if (!form || !this.person() || !(isUnsaved || form.formSaver.isUploading())) return true;
    return this.dialogs
      .showConfirm({
        title: 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE',
        message: 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_MESSAGE',
      })
      .pipe(
        tap(() => this.draft.delete('own')),
        defaultIfEmpty(false),
      );
  }

  protected save(): void {
    this.profile.dispatch(UserProfilePageActions.updateProfile());
  }
}
