import { CustomFieldModel } from '@core/api/models/api-models';
import type { CustomField, CustomFieldGroup, CustomValue } from '@core/api/models/custom-field.model';
import { isBlankMarkup } from '@core/content/html/is-blank-markup';
import { uniqueItems } from '@core/util/collections/unique-items';

export interface DisplayedCustomField extends CustomField {
  childValue: Omit<CustomValue, 'custom_field'>;
}

export interface DisplayedCustomFieldGroup extends CustomFieldGroup {
  childFields: DisplayedCustomField[];
}

export type DisplayedCustomFieldEntry = DisplayedCustomField | DisplayedCustomFieldGroup;

/**
 * Whether the entry gets a card. A single field must have a value. A group must have fields, but their values may be
 * empty.
 */
export function hasVisibleContent(entry: DisplayedCustomFieldEntry): boolean {
  return 'childFields' in entry ? entry.childFields.length > 0 : !isBlankMarkup(entry.childValue.value);
}

/**
 * Returns the custom fields and groups for the page of a person or a company, in order. Also returns groups without a
 * visible field, which `hasVisibleContent` excludes.
 */
export function buildDisplayedCustomFields(
  customValues: CustomValue<CustomField | null>[],
  isOwnProfile: boolean,
): DisplayedCustomFieldEntry[] {
  const { Everyone, Hidden } = CustomFieldModel.DisplayEnum;
  const fields = customValues
    .flatMap(({ custom_field, ...childValue }) => (custom_field ? { ...custom_field, childValue } : []))
    .filter(({ display }) => display === Everyone || (isOwnProfile && display !== Hidden));

  const groups = uniqueItems(
    customValues.flatMap(({ custom_field }) => custom_field?.group ?? []),
    (a, b) => a.id === b.id,
  ).map((group) => ({ ...group, childFields: fields.filter((field) => field.group?.id === group.id).sort(byOrder) }));

  return [...fields.filter(({ group }) => !group), ...groups].sort(byOrder);
}

function byOrder(a: { order: number }, b: { order: number }): number {
  return a.order - b.order;
}
