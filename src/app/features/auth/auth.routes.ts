import type { Routes } from '@angular/router';
import { loggedInRedirectGuard } from './data/login/login-redirect';
import { provideLoginStore } from './data/login/login-store.providers';
import { LoginPageComponent } from './pages/login-page/login-page.component';
import { PasswordResetPageComponent } from './pages/password-reset-page.component';
import { VerifyEmailPageComponent } from './pages/verify-email-page.component';

// Each route provides the login store, because links in e-mails open the password and verification pages directly.
const providers = [provideLoginStore()];

export const LOGIN_ROUTES: Routes = [
  { path: '', component: LoginPageComponent, providers, canActivate: [loggedInRedirectGuard] },
];

export const PASSWORD_RESET_ROUTES: Routes = [{ path: '', component: PasswordResetPageComponent, providers }];

export const VERIFY_EMAIL_ROUTES: Routes = [
  { path: ':verificationToken', component: VerifyEmailPageComponent, providers },
];
