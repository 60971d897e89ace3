import type {
  BusinessCard,
  BusinessCardRequest,
  BusinessCardSettings,
} from '@features/business-cards/data/business-card.model';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';
import { EMPLOYERS, inlinePerson, personById, type SandboxPerson } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { cycle } from '../../platform/random';
import { socialInfoOf } from '../profile/records';

export interface CardExchange {
  id: number;
  sender: number;
  receiver: number;
  message: string;
  state: BusinessCardRequest['state'];
  /** The private notes of the sender and of the receiver, by person id. */
  notes: Record<number, string>;
}

const LOGO_COLOURS = ['#c2410c', '#0e7490', '#15803d', '#1d4ed8', '#a21caf', '#b45309'];

export const businessCardSettingsOf = eventState((event): BusinessCardSettings => ({
  custom_card_design_enabled: true,
  custom_app_background: pictures(event).scene(3),
}));

export const DEFAULT_CARD_DESIGN: BusinessCardDesign = {
  background: 'navy',
  custom_background: '',
  custom_card_color: '',
  custom_text_color: '',
  company_logo: '',
  profile_fields: [
    'title',
    'first_name',
    'last_name',
    'pronouns',
    'job_title',
    'company',
    'phone',
    'email',
    'website',
    'location',
  ],
  social_fields: ['linkedin', 'twitter', 'instagram', 'youtube'],
};

const designsOf = eventState(() => new Map<number, BusinessCardDesign>());

/** Returns the stored design of a person's card. Changes to the returned object are stored. */
export function cardDesignOf(event: SandboxEvent, { id, company }: SandboxPerson): BusinessCardDesign {
  const employer = EMPLOYERS.indexOf(company);
  const design = designsOf(event).get(id) ?? {
    ...DEFAULT_CARD_DESIGN,
    background: cycle(['teal', 'navy', 'red', 'blue', 'purple'], id - 1),
    ...(id % 11 === 0 && { custom_card_color: '#f4ecdc', custom_text_color: '#33291a' }),
    company_logo: employer < 0 || id % 4 === 0 ? '' : pictures(event).logo(company, cycle(LOGO_COLOURS, employer)),
  };
  designsOf(event).set(id, design);
  return design;
}

/** Returns a card as other people get it, without the contact details that its owner has deselected. */
export function businessCardOf(event: SandboxEvent, person: SandboxPerson): BusinessCard {
  const design = cardDesignOf(event, person);
  const details = (['phone', 'email', 'website', 'address', 'location'] as const)
    .filter((field) => design.profile_fields?.includes(field))
    .map((field) => [field, person[field]] as const);
  const { chat_enabled, accepts_video_calls } = person;
  return {
    design: {
      ...design,
      background: design.background === 'app' ? businessCardSettingsOf(event).custom_app_background : design.background,
    },
    profile: { ...inlinePerson(person), ...Object.fromEntries(details), chat_enabled, accepts_video_calls },
    social: socialInfoOf(event).filter(
      ({ profile, site }) => profile === person.id && design.social_fields?.includes(site),
    ),
  };
}

const PENDING_REQUESTS: [sender: number, message: string][] = [
  [9, 'Your question about school streets was the one I wanted to ask. Shall we compare notes?'],
  [32, ''],
  [18, 'Good to meet you in the coffee queue. I will send over our flood maps.'],
];
const CONTACTS = [7, 13, 29, 11, 5, 36, 24, 42, 15, 53, 31, 64, 20, 78];

/** Latest first. */
export const cardExchangesOf = eventState((): CardExchange[] => {
  const receiver = CAST.maya.id;
  return [
    ...PENDING_REQUESTS.map(([sender, message]): CardExchange => ({
      id: sender,
      sender,
      receiver,
      message,
      state: 'submitted',
      notes: {},
    })),
    ...CONTACTS.map((sender, index): CardExchange => ({
      id: sender,
      sender,
      receiver,
      message: '',
      state: 'accepted',
      notes: index === 0 ? { [receiver]: 'Runs the cargo bike pilot. Ask for the evaluation in September.' } : {},
    })),
  ];
});

export function otherPersonIn(
  event: SandboxEvent,
  { sender, receiver }: CardExchange,
  viewer: { id: number },
): SandboxPerson {
  return personById(event, sender === viewer.id ? receiver : sender);
}

export function toCardExchangeRecord(
  event: SandboxEvent,
  exchange: CardExchange,
  viewer: { id: number },
): BusinessCardRequest {
  const { id, message, state, notes } = exchange;
  return {
    id,
    message,
    state,
    notes: notes[viewer.id] ?? '',
    card: businessCardOf(event, otherPersonIn(event, exchange, viewer)),
  };
}
