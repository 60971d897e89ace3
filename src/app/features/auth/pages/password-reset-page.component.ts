import { Component, DestroyRef, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { LoginFacadeService } from '../data/login/login-facade.service';
import { PasswordResetPageActions } from '../data/login/login.actions';
import { PasswordResetFormComponent } from '../ui/password-reset-form/password-reset-form.component';

@Component({
  selector: 'pv-password-reset-page',
  imports: [PasswordResetFormComponent],
  template: `
    @if (page(); as page) {
      <div class="column">
        <pv-password-reset-form
          [submitting]="page.submitting"
          (submitPasswordReset)="updatePassword($event)"
          (submitCancel)="cancel()"
        />
      </div>
    }
  `,
  styles: `
    @use '../ui/auth-card';

    @include auth-card.page;
  `,
})
export class PasswordResetPageComponent {
  /** `uid` and `token` are query parameters of the e-mailed link. */
  readonly uid = input<string>();
  readonly token = input<string>();

  private readonly login = inject(LoginFacadeService);
  protected readonly page = toSignal(this.login.getPasswordResetPageState());

  constructor() {
    this.login.dispatch(PasswordResetPageActions.enterPage());
    inject(DestroyRef).onDestroy(() => this.login.dispatch(PasswordResetPageActions.leavePage()));
  }

  protected updatePassword(newPassword: string): void {
    this.login.dispatch(
      AuthenticationActions.updatePassword({ uid: this.uid() ?? null, token: this.token() ?? null, newPassword }),
    );
  }

  protected cancel(): void {
    this.login.dispatch(PasswordResetPageActions.cancelPasswordReset());
  }
}
