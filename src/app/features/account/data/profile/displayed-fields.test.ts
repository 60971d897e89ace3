import type { CustomField } from '@core/api/models/custom-field.model';
import { expect, it } from 'vitest';
import { buildDisplayedFields, fieldsOf } from './displayed-fields';

function field(key: string, order: number, display: CustomField['display'] = 'everyone'): CustomField {
  return { uuid: key, key, order, display, data_type: 'text', editable: 'person' };
}

const value = (custom_field: string, object_id: string) => ({
  custom_field,
  object_id,
  content_type: 'people',
  value: object_id,
});

const records = {
  fields: [
    field('late', 9),
    field('early', 1),
    field('loose', 3),
    field('mine', 5, 'person'),
    field('secret', 0, 'hidden'),
  ],
  values: [value('late', '8'), value('early', '7'), value('mine', '7'), value('secret', '7')],
  groups: [
    { id: 1, key: 'first', order: 5, custom_fields: ['early', 'late'] },
    { id: 2, key: 'left empty', order: 0, custom_fields: ['late', 'secret', 'unknown'] },
  ],
};

it.each([
  [true, true, ['loose', 'late early=7', 'mine=7']],
  [false, true, ['loose', 'late early=7']],
  [true, false, ['early=7', 'mine=7']],
])('returns the fields for own profile: %s, with empty fields: %s', (isOwnProfile, allowEmpty, expected) => {
  const shownFields = buildDisplayedFields(records, { id: '7', type: 'people', isOwnProfile, allowEmpty }).map(
    (entry) =>
      fieldsOf(entry)
        .map(({ key, childValue }) => (childValue ? `${key}=${childValue.value}` : key))
        .join(' '),
  );
  expect(shownFields).toEqual(expected);
});
