import type { Routes } from '@angular/router';
import { loggedInRedirectGuard } from './data/login/login-redirect';
import { provideLoginStore } from './data/login/login-store.providers';
import { LoginPageComponent } from './pages/login-page/login-page.component';
import { PasswordResetPageComponent } from './pages/password-reset-page.component';
import { VerifyEmailPageComponent } from './pages/verify-email-page.component';

// Any of the three may be the first page to open, as links in e-mails lead straight to the last two.
const providers = [provideLoginStore()];

export const LOGIN_ROUTES: Routes = [
  { path: '', component: LoginPageComponent, providers, canActivate: [loggedInRedirectGuard] },
];

export const PASSWORD_RESET_ROUTES: Routes = [{ path: '', component: PasswordResetPageComponent, providers }];

export const VERIFY_EMAIL_ROUTES: Routes = [
  { path: ':verificationToken', component: VerifyEmailPageComponent, providers },
];
