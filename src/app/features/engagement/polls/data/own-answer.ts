import { inject } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';
import { injectAnonymousId } from './anonymous-id';

interface AnswerAuthor {
  person?: number | null;
  anonymous_id?: string | null;
}

/**
 * Returns a function that checks whether an answer is from the logged-in person or, for a visitor, from this device.
 */
export function injectIsOwnAnswer(): (answer: AnswerAuthor) => boolean {
  const person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  const anonymousId = injectAnonymousId();
  return (answer) => {
    const author = answer.person ?? answer.anonymous_id;
    return !!author && author === (person()?.id ?? anonymousId());
  };
}
