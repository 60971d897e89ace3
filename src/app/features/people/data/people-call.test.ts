import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { provideEffects } from '@ngrx/effects';
import { setUpStore } from '@testing/store-test-bed';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PeopleCallEffects } from './people-call.effects';
import { PeopleDetailActions } from './people.actions';

function call(accepts_video_calls: boolean) {
  const calls = { closeWindow: vi.fn(), showCallerUnavailableDialog: vi.fn() };
  const bed = setUpStore(
    provideEffects(PeopleCallEffects),
    { provide: VideoCallService, useValue: calls },
    { provide: LoginPromptService, useValue: {} },
  );
  const person = { id: 2, first_name: 'Tom', last_name: 'Lindqvist', accepts_video_calls };
  const authenticatedPerson = { id: 1 } as AuthenticatedPerson;
  bed.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
  bed.dispatch(PeopleDetailActions.openVideoChat({ person }));
  return { ...bed, calls, person };
}

test('a person who accepts no calls is not invited, and the blank window closes', () => {
  const { calls, person, requests } = call(false);
  expect(requests('/invite-to-call/')).toEqual([]);
  expect(calls.closeWindow).toHaveBeenCalled();
  expect(calls.showCallerUnavailableDialog).toHaveBeenCalledWith(person);
});

test('a double tap invites once, and a failure closes the blank window', () => {
  const { calls, dispatch, person, respondWithError, toasts } = call(true);
  dispatch(PeopleDetailActions.openVideoChat({ person }));
  expect(calls.closeWindow).not.toHaveBeenCalled();
  respondWithError('/invite-to-call/');
  expect(calls.closeWindow).toHaveBeenCalled();
  expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
});

test('a double tap invites once, even if the server responds before the second tap', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { respond, dispatch, person, requests } = call(true);
  respond('/invite-to-call/');
  dispatch(PeopleDetailActions.openVideoChat({ person }));
  expect(requests('/invite-to-call/')).toEqual([]);
  vi.advanceTimersByTime(700);
  dispatch(PeopleDetailActions.openVideoChat({ person }));
  expect(requests('/invite-to-call/')).toHaveLength(1);
});
