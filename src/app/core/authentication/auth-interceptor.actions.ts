import { createActionGroup, props } from '@ngrx/store';
import type { RefreshedTokens } from './authentication.model';

export const AuthInterceptorActions = createActionGroup({
  source: 'Auth Interceptor',
  events: {
    'Refresh Token Success': props<{ basicAuth: RefreshedTokens }>(),
    'Refresh Token Failure': props<{ error: unknown }>(),
  },
});
