import { newPollGroup, newPoll } from '@testing/polls';
import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it, vi } from 'vitest';
import type { PollGroup } from '../../polls/data/poll.model';
import { SurveyComponent } from './survey.component';

async function embed(inputs = {}) {
  const store = setUpStore();
  const view = await render(SurveyComponent, { pollGroupId: 5, ...inputs });
  const completed = vi.fn();
  view.instance.pollCompleted.subscribe(completed);
  const press = (selector: string) => {
    view.find(selector).click();
    return view.update();
  };
  const load = (fields: Partial<PollGroup>) => {
    store.respond('/pollgroups/5/', newPollGroup(fields));
    store.respond('/pollresponses/', [{ poll: 1, response_obj: { response: 'Trams' } }]);
    return view.update();
  };
  return { ...store, ...view, completed, press, load };
}

it('sends an answer without a session, lets a failed one be sent again, and ends only by its button', async () => {
  const survey = await embed();
  await survey.load({ polls: [newPoll(1)] });
  expect(survey.text()).not.toContain('POLL_QUESTION_HEADER');

  await survey.press('ion-button');
  survey.respondWithError('/submit/');
  await survey.update();
  expect(survey.toasts()).toEqual(['ERROR_SOMETHING_WENT_WRONG']);

  await survey.press('ion-button');
  const submit = survey.request('/submit/');
  expect(submit.request.serializeBody()).toBe('{"response":"Trams","poll":1}');
  submit.flush({});
  await survey.update();
  expect(survey.completed).not.toHaveBeenCalled();
  await survey.press('pv-poll-intermission button');
  expect(survey.completed).toHaveBeenCalledOnce();
});

it('traps nobody: a failed load can be repeated, and an empty survey is complete at once', async () => {
  const survey = await embed();
  survey.respondWithError('/pollgroups/5/');
  await survey.update();
  expect(survey.toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);

  await survey.press('ion-button');
  // Two reads in a row keep a pause between them.
  await vi.waitFor(() => survey.load({ polls: [] }), 5000);
  expect(survey.text()).toContain('SURVEY_COMPLETE');

  await survey.update({ showCompleteButton: false });
  expect(survey.element.querySelector('button')).toBeNull();
});

it('waits, when it is opened again, for the answer that is still on its way', async () => {
  const survey = await embed();
  await survey.load({ polls: [newPoll(1)] });
  await survey.press('ion-button');
  survey.destroy();

  await render(SurveyComponent, { pollGroupId: 5 });
  expect(survey.requests('/pollgroups/')).toEqual([]);
  survey.respond('/submit/');
  expect(survey.requests('/pollgroups/')).toHaveLength(1);
});

it('keeps its buttons from poll to poll, so that each of some fast taps counts', async () => {
  const survey = await embed();
  await survey.load({ polls: [newPoll(1), newPoll(2), newPoll(3)] });
  const next = survey.find('[aria-label=POLL_NEXT_QUESTION]');
  await survey.press('[aria-label=POLL_NEXT_QUESTION]');
  expect(survey.find('[aria-label=POLL_NEXT_QUESTION]')).toBe(next);
});
