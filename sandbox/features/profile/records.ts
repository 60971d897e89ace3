import type { CustomField, CustomFieldGroup, CustomValue } from '@core/api/models/custom-field.model';
import type { SocialInfo } from '@core/api/models/social-info.model';
import { eventState } from '../../platform/event';
import { peopleOf } from '../../platform/people';
import { cycle } from '../../platform/random';

const uuid = (kind: number, serial: number) => `0000000${kind}-0000-4000-8000-${String(serial).padStart(12, '0')}`;

type Seed = Pick<CustomField, 'key'> & Partial<CustomField> & { answers: string[] };

const FIELDS: Seed[] = [
  { key: 'Ask me about', answers: ['School streets', 'Heat networks', 'Open data', 'Rain gardens', 'Cargo bikes'] },
  {
    key: 'Hoping to meet',
    data_type: 'paragraph',
    answers: [
      '<p>Anyone who has taken a pilot <strong>city-wide</strong> and kept the neighbours on side.</p>',
      '<p>Funders and researchers who work with towns of under 100,000 people.</p>',
      '',
    ],
  },
  { key: 'A project I am proud of', data_type: 'url', answers: ['', 'https://projects.example/green-corridor'] },
  { key: 'Ticket', editable: 'admin', display: 'person', answers: ['Full conference pass'] },
  { key: 'Dietary requirements', display: 'person', answers: ['', 'Vegetarian', ''] },
  { key: 'Invoice reference', editable: 'admin', display: 'hidden', answers: [] },
];

export const customFieldsOf = eventState((): CustomField[] =>
  FIELDS.map(({ answers, ...field }, index) => ({
    uuid: uuid(1, index),
    data_type: 'text',
    display: 'everyone',
    editable: 'person',
    order: index,
    ...field,
  })),
);

export const customFieldGroupsOf = eventState((): CustomFieldGroup[] => [
  { id: 1, key: 'Networking', order: 0, custom_fields: [0, 1, 2].map((index) => uuid(1, index)) },
  { id: 2, key: 'Your registration', order: 3, custom_fields: [3, 4, 5].map((index) => uuid(1, index)) },
]);

export const customValuesOf = eventState((event): CustomValue[] =>
  peopleOf(event)
    .filter(({ id }) => id <= 120)
    .flatMap(({ id }) =>
      FIELDS.flatMap(({ answers }, index) => {
        const value = answers.length > 0 && cycle(answers, id - 1);
        const holder = { content_type: 'people', object_id: String(id) };
        return value ? [{ uuid: uuid(2, id * 10 + index), custom_field: uuid(1, index), ...holder, value }] : [];
      }),
    ),
);

export const socialInfoOf = eventState((event): SocialInfo[] =>
  peopleOf(event)
    .filter(({ id }) => id <= 120)
    .flatMap(({ id, first_name, last_name }) => {
      const handle = `${first_name}${last_name}`
        .normalize('NFD')
        .toLowerCase()
        .replace(/[^a-z]/g, '');
      return ['linkedin', cycle(['instagram', 'twitter', 'youtube'], id - 1)].map((site, index) => ({
        uuid: uuid(3, id * 10 + index),
        site,
        info: site === 'twitter' ? handle : `https://${site}.example/${handle}`,
        profile: id,
      }));
    }),
);
