import type { TermsAndConditions } from '@features/auth/data/legal/terms.model';
import { escapeMarkup } from '../../http/outside-page';
import { requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { eventState } from '../../platform/event';
import { peopleOf } from '../../platform/people';
import { settingsOf } from '../../platform/settings';

const FIRST_RUNTIME_ID = 100_000;

/** The ids of the people who have accepted the terms: at first, all seeded people, but no new accounts. */
export const termsAcceptancesOf = eventState(
  (event) => new Set(peopleOf(event).flatMap(({ id }) => (id < FIRST_RUNTIME_ID ? [id] : []))),
);

const termsOf = eventState((event): TermsAndConditions => {
  const name = escapeMarkup(settingsOf(event).name);
  return {
    synopsis: `<p>The organisers of <strong>${name}</strong> use your details to run the event, and for nothing else.</p>
      <h3>What we keep</h3>
      <ul>
        <li>Your profile, and the sessions in your schedule</li>
        <li>What you post, ask and answer during the event</li>
        <li>Your messages and meetings with other attendees</li>
      </ul>
      <h3>What you decide</h3>
      <p>You choose whether other attendees can find you, message you or invite you to a meeting. You can ask for a copy
      of your data, or have it deleted, at any time under Account Settings.</p>`,
    terms: `<h3>1. Who we are</h3>
      <p>Horizon Events organises ${name} and is responsible for the personal data that this app holds.</p>
      <h3>2. Why we use your data</h3>
      <p>To admit you to the event, to keep your schedule, to put you in touch with the attendees you choose, and to
      learn which sessions were useful.</p>
      <h3>3. Who sees it</h3>
      <p>Other attendees see your profile unless you hide it. An exhibitor receives your details only when you let them
      scan your badge. We never sell them.</p>
      <h3>4. How long we keep it</h3>
      <p>Twelve months after the event has ended, everything that identifies you is deleted.</p>
      <h3>5. Your rights</h3>
      <p>You may see, correct or erase your data. Write to
      <a href="mailto:privacy@horizon.example">privacy@horizon.example</a> with any question.</p>`,
  };
});

export function registerTermsEndpoints({ open }: Routers): void {
  open.get('/terms/', (c) => c.json(termsOf(c.var.event)));
  open.get('/terms/has-accepted/', (c) =>
    c.json({ has_agreed: termsAcceptancesOf(c.var.event).has(requirePerson(c).id) }),
  );

  open.post('/terms/agree/', (c) => {
    termsAcceptancesOf(c.var.event).add(requirePerson(c).id);
    return c.json({});
  });
}
