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

it('sends an answer again after a failure, and completes only when the user presses the last button', async () => {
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

it('a failed load can be retried, and an empty survey is complete immediately', async () => {
  const survey = await embed();
  survey.respondWithError('/pollgroups/5/');
  await survey.update();
  expect(survey.toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);

  await survey.press('ion-button');
  // Waits for the next request, because there is a minimum interval between two requests for the survey.
  await vi.waitFor(() => survey.load({ polls: [] }), 5000);
  expect(survey.text()).toContain('SURVEY_COMPLETE');

  await survey.update({ showCompleteButton: false });
  expect(survey.element.querySelector('button')).toBeNull();
});

it('a reopened survey loads only after the pending answer is stored', async () => {
  const survey = await embed();
  await survey.load({ polls: [newPoll(1)] });
  await survey.press('ion-button');
  survey.destroy();

  await render(SurveyComponent, { pollGroupId: 5 });
  expect(survey.requests('/pollgroups/')).toEqual([]);
  survey.respond('/submit/');
  expect(survey.requests('/pollgroups/')).toHaveLength(1);
});

it('the next poll uses the same buttons, so that fast taps all count', async () => {
  const survey = await embed();
  await survey.load({ polls: [newPoll(1), newPoll(2), newPoll(3)] });
  const next = survey.find('[aria-label=POLL_NEXT_QUESTION]');
  await survey.press('[aria-label=POLL_NEXT_QUESTION]');
  expect(survey.find('[aria-label=POLL_NEXT_QUESTION]')).toBe(next);
});
