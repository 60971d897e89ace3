import { inject } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';
import { injectAnonymousId } from './anonymous-id';

interface AnswerNews {
  person?: number | null;
  anonymous_id?: string | null;
}

/** Tells the user's own answers, which may come from another device, from those of everybody else in the hall. */
export function injectIsOwnAnswer(): (answer: AnswerNews) => boolean {
  const person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  const anonymousId = injectAnonymousId();
  return (answer) => {
    const author = answer.person ?? answer.anonymous_id;
    return !!author && author === (person()?.id ?? anonymousId());
  };
}
