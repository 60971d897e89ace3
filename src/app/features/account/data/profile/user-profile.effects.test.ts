import { TestBed } from '@angular/core/testing';
import type { SocialInfo } from '@core/api/models/social-info.model';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { TriggerHandlerService } from '@core/navigation/event-triggers/trigger-handler.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { contentOf, createProfileForm, injectProfileDraft, type ProfileContent } from './profile-form';
import { UserProfilePageActions } from './user-profile.actions';
import { UserProfileEffects } from './user-profile.effects';
import { userProfileFeature } from './user-profile.reducer';

const maya = { id: 1, first_name: 'Maya', app_picture: 'old.png' } as AuthenticatedPerson;

beforeEach(() => sessionStorage.clear());
afterEach(() => vi.useRealTimers());

function openPage() {
  const handle = vi.fn();
  const bed = setUpStore(provideState(userProfileFeature), provideEffects(UserProfileEffects), {
    provide: TriggerHandlerService,
    useValue: { handle },
  });
  bed.dispatch(UserProfilePageActions.enterPage());
  // The person's record loads after the page has opened.
  bed.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson: maya }));
  const respondWithLists = (socialInfo: Partial<SocialInfo>[] = []) => {
    for (const list of ['custom-fields', 'custom-values', 'custom-field-groups']) bed.respond(list, []);
    bed.respond('social-info', socialInfo);
  };
  const respondWithProfile = () => {
    bed.respond('edit-profile', maya);
    respondWithLists();
  };
  respondWithProfile();
  const draft = TestBed.runInInjectionContext(injectProfileDraft);
  const stored = contentOf(createProfileForm(maya, { customFields: [], socialInfo: [] }));
  const save = (change: ProfileContent) => {
    draft.set('own', { ...stored, ...change }, stored);
    bed.dispatch(UserProfilePageActions.updateProfile());
    respondWithProfile();
  };
  return { ...bed, respondWithLists, draft, handle, save };
}

it.each([
  ['new.png', [['PROFILE_PICTURE_UPLOADED', '']]],
  ['old.png', []],
  ['', []],
])('saving the profile with the picture %j runs the triggers %j', (app_picture, calls) => {
  const { save, respond, respondWithLists, handle } = openPage();
  save({ 'person.app_picture': app_picture });
  respond('edit-profile', { ...maya, app_picture });
  respondWithLists();
  expect(handle.mock.calls).toEqual(calls);
});

it('a rejected save keeps the stored person and the draft, and shows an error', () => {
  const { save, respondWithError, respondWithLists, draft, read, toasts, handle } = openPage();
  save({ 'person.app_picture': 'new.png' });
  respondWithError('edit-profile', 400);
  respondWithLists();
  expect(read(AuthenticationSelectors.selectAuthenticatedPerson)).toEqual(maya);
  expect(draft.changedFields('own')).toEqual({ 'person.app_picture': 'new.png' });
  expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
  expect(handle).not.toHaveBeenCalled();
});

it('a partly rejected save keeps only the rejected fields and newer input in the draft', () => {
  const { save, respond, respondWithError, respondWithLists, draft } = openPage();
  save({ 'person.company': 'Tide  Mill', 'person.title': 'Dr ', 'socialMedia.twitter': 'maya' });
  draft.set('own', { ...draft.get('own'), 'person.title': 'Dr med' });
  respondWithError('social-info', 400);
  respond('edit-profile', { ...maya, company: 'Tide Mill', title: 'Dr' });
  respondWithLists();
  expect(draft.changedFields('own')).toEqual({ 'person.title': 'Dr med', 'socialMedia.twitter': 'maya' });
});

it('a rejected text is joined with the text that another device has saved in the same field', () => {
  const { save, respond, respondWithLists, draft, requests, toasts } = openPage();
  save({ 'socialMedia.twitter': 'maya', 'socialMedia.facebook': 'maya.okafor' });
  draft.set('own', { ...draft.get('own'), 'person.company': 'Tide Mill' });
  for (const request of requests('social-info')) request.flush({}, { status: 400, statusText: 'Refused' });
  respond('edit-profile', { ...maya, company: 'Harbourside' });
  respondWithLists([{ site: 'twitter', info: 'maya_o', profile: maya.id }]);
  expect(draft.changedFields('own')).toEqual({
    'person.company': 'Harbourside / Tide Mill',
    'socialMedia.twitter': 'maya_o / maya',
    'socialMedia.facebook': 'maya.okafor',
  });
  expect(toasts()).toContain('DRAFT_CHANGED_ELSEWHERE');
});

it('a text that is being saved isn’t mistaken for another device’s when the page becomes visible again', () => {
  vi.useFakeTimers();
  const { save, respond, respondWithLists, draft, toasts } = openPage();
  save({ 'person.company': 'Tide Mill' });
  draft.set('own', { ...draft.get('own'), 'person.company': 'Harbourside' });
  TestBed.inject(MissedMessagesService).reportGap({ hiddenMs: 5000 });
  vi.advanceTimersByTime(2500);
  respond('edit-profile', { ...maya, company: 'Tide Mill' });
  respondWithLists();
  expect(draft.changedFields('own')).toEqual({ 'person.company': 'Harbourside' });
  expect(toasts()).toEqual(['USER_PROFILE_PROFILE_UPDATED']);
});

it('a save continues after the page is closed, but not after a logout', () => {
  const { save, dispatch, respond, respondWithLists, read, requests, toasts } = openPage();
  save({ 'person.first_name': 'May' });
  dispatch(UserProfilePageActions.leavePage());
  respond('edit-profile', maya);
  respondWithLists();
  expect(toasts()).toEqual(['USER_PROFILE_PROFILE_UPDATED']);

  save({ 'person.first_name': 'M' });
  dispatch(AuthenticationActions.logout());
  respond('edit-profile', { ...maya, first_name: 'M' });
  expect(requests('/')).toEqual([]);
  expect(read(AuthenticationSelectors.selectAuthenticatedPerson)).toBeUndefined();
});
