import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { LoginStep } from './login-step';

export const LoginPageActions = createActionGroup({
  source: 'Login Page',
  events: {
    'Enter Page': props<{ loginStep: LoginStep }>(),
    'Leave Page': emptyProps(),
    /** The user has returned to the page from another tab, window or app. */
    'Come To Front': emptyProps(),
    'Back To Portal': emptyProps(),
    'Back To Container': emptyProps(),
    'Toggle Password Visibility': emptyProps(),
    'Go To Login Step': props<{ loginStep: LoginStep }>(),
  },
});

export const PasswordResetPageActions = createActionGroup({
  source: 'Password Reset Page',
  events: {
    'Enter Page': emptyProps(),
    'Leave Page': emptyProps(),
    'Cancel Password Reset': emptyProps(),
  },
});
