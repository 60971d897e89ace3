import { Component, inject, input, type OnInit } from '@angular/core';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LoginFacadeService } from '../data/login/login-facade.service';

@Component({
  selector: 'pv-verify-email-page',
  imports: [LoadingSpinnerComponent],
  template: '<pv-loading-spinner hideRetry />',
})
export class VerifyEmailPageComponent implements OnInit {
  readonly verificationToken = input.required<string>();

  private readonly login = inject(LoginFacadeService);

  ngOnInit(): void {
    this.login.dispatch(AuthenticationActions.verifyEmailAddress({ token: this.verificationToken() }));
  }
}
