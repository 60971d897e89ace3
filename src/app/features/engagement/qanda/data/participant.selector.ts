import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { createSelector } from '@ngrx/store';
import type { Participant } from './qanda.model';

export const selectParticipant = createSelector(
  AuthenticationSelectors.selectAuthenticatedPerson,
  AuthenticationSelectors.selectAnonymousToken,
  (person, anonymousToken): Participant => ({ personId: person?.id, anonymousToken }),
);
