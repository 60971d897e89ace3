import type { CustomField, CustomFieldGroup, CustomValue } from '@core/api/models/custom-field.model';

/** Both the `field_type` and the `content_type` of people's custom fields. */
export const PEOPLE_FIELD_TYPE = 'people';

export interface DisplayedField extends CustomField {
  childValue?: CustomValue;
}

interface DisplayedGroup extends CustomFieldGroup {
  childFields: DisplayedField[];
}

export type DisplayedEntry = DisplayedField | DisplayedGroup;

export interface CustomFieldsQuery {
  id: string;
  type: string;
  /** Whether to include the fields that only the profile's owner may see. */
  isOwnProfile: boolean;
  allowEmpty: boolean;
}

export function fieldsOf(entry: DisplayedEntry): DisplayedField[] {
  return 'custom_fields' in entry ? entry.childFields : [entry];
}

/** Returns the fields that a profile shows, with their values, grouped and in the organiser's order. */
export function buildDisplayedFields(
  { fields, values, groups }: { fields: CustomField[]; values: CustomValue[]; groups: CustomFieldGroup[] },
  { id, isOwnProfile, allowEmpty }: CustomFieldsQuery,
): DisplayedEntry[] {
  const ownValues = values.filter((value) => value.object_id === id);
  let ungroupedFields = fields
    .filter(({ display }) => display === 'everyone' || (display === 'person' && isOwnProfile))
    .map((field): DisplayedField => ({
      ...field,
      childValue: ownValues.find((value) => value.custom_field === field.uuid),
    }))
    .filter((field) => allowEmpty || field.childValue);

  const filledGroups = groups.flatMap((group) => {
    const childFields = ungroupedFields.filter((field) => group.custom_fields.includes(field.uuid));
    ungroupedFields = ungroupedFields.filter((field) => !childFields.includes(field));
    return childFields.length > 0 ? [{ ...group, childFields }] : [];
  });
  return [...filledGroups, ...ungroupedFields].sort((a, b) => a.order - b.order);
}
