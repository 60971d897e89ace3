import { expect, it } from 'vitest';
import { allowedActions, type PersonActionContext } from './person-action-rules';
import type { PersonFlags } from './person.model';

const FLAGS = {
  chat_enabled: true,
  accepts_video_calls: true,
  meeting_booking_enabled: true,
  meeting_booking_allowed: true,
  business_cards_enabled: true,
  can_exchange_business_cards: true,
};
const APP = { can_chat: true, enable_delegate_video_calls: true, mbookings_enabled: true };
const EVERYTHING = ['chat', 'videoCall', 'meeting', 'businessCards'];

interface Change {
  me?: Partial<PersonFlags>;
  them?: Partial<PersonFlags>;
  app?: Partial<typeof APP>;
  context?: Partial<PersonActionContext>;
}

it.each<[Change, string[]]>([
  [{}, []],
  [{ context: { me: undefined } }, EVERYTHING],
  [{ them: { id: 1 } }, EVERYTHING],
  [{ app: { can_chat: false } }, ['chat']],
  [{ me: { chat_enabled: false } }, ['chat']],
  [{ them: { chat_enabled: false } }, ['chat']],
  [{ app: { enable_delegate_video_calls: false } }, ['videoCall']],
  [{ them: { accepts_video_calls: false } }, ['videoCall']],
  [{ me: { accepts_video_calls: false } }, []],
  [{ app: { mbookings_enabled: false } }, ['meeting']],
  [{ context: { meetingConfig: undefined } }, ['meeting']],
  [{ context: { meetingConfig: { delegate_to_delegate: false } } }, ['meeting']],
  [{ me: { meeting_booking_enabled: false } }, ['meeting']],
  [{ me: { meeting_booking_allowed: false } }, ['meeting']],
  [{ them: { meeting_booking_enabled: false } }, ['meeting']],
  [{ them: { meeting_booking_allowed: false } }, []],
  [{ them: { meeting_booking_allowed: false }, context: { isExperimental: true } }, ['meeting']],
  [{ me: { can_exchange_business_cards: false } }, ['businessCards']],
  [{ them: { business_cards_enabled: false } }, ['businessCards']],
  [{ context: { app: undefined } }, ['chat', 'videoCall', 'meeting']],
])('with %j, does not allow %j', ({ me, them, app, context }, ruledOut) => {
  const allowed = allowedActions(
    { id: 2, ...FLAGS, ...them },
    {
      me: { id: 1, ...FLAGS, ...me },
      app: { ...APP, ...app },
      meetingConfig: { delegate_to_delegate: true },
      isExperimental: false,
      ...context,
    },
  );
  expect(Object.entries(allowed).flatMap(([action, isAllowed]) => (isAllowed ? [] : action))).toEqual(ruledOut);
});
