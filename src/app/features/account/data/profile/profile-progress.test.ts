import { expect, it } from 'vitest';
import { getProfileProgress } from './profile-progress';

const FIELDS = 'first_name last_name job_title company about website phone address location app_picture title'.split(
  ' ',
);

it.each([
  [4, {}, 36, 1, 'USER_PROFILE_PROFILE_IMAGE'],
  [5, {}, 45, 2, 'USER_PROFILE_PROFILE_IMAGE'],
  [8, { title: true }, 72, 2, 'USER_PROFILE_PROFILE_IMAGE'],
  [8, { picture: false }, 81, 3, 'USER_PROFILE_TITLE'],
  [9, { app_picture: false, title: false }, 100, 4, undefined],
])('returns the progress for %i filled fields and visibility %j', (count, visibility, progress, message, nextStep) => {
  const person = Object.fromEntries(FIELDS.map((field, index) => [field, index < count ? 'x' : '']));
  expect(getProfileProgress(person, visibility)).toEqual({
    progress,
    message: `USER_PROFILE_PROGRESS_MESSAGE_${message}`,
    nextStep,
  });
});
