import type { CustomFieldModel, WireValue } from './api-models';

/** The organiser's colours and tooltip for the card of a field or group. */
interface CustomFieldLook {
  bg_color?: string | null;
  text_color?: string | null;
  tooltip?: string | null;
}

/** A profile field that the event's administrators define. */
export interface CustomField extends CustomFieldLook {
  uuid: string;
  /** The label, shown verbatim. */
  key: string;
  /** A paragraph's value is HTML. */
  data_type: 'text' | 'url' | 'paragraph';
  display: WireValue<typeof CustomFieldModel.DisplayEnum>;
  editable: WireValue<typeof CustomFieldModel.EditableEnum>;
  order: number;
  /** Present only if the field is embedded in the record of a person or company. */
  group?: CustomFieldGroup | null;
}

export interface CustomFieldGroup extends CustomFieldLook {
  id: number;
  /** The title, shown verbatim. */
  key: string;
  /** The uuids of the group's fields. */
  custom_fields: string[];
  order: number;
}

/**
 * A custom field's value for a person or company. `custom_field` is the field's uuid. But in the record of a person or
 * company, it is the whole field, or null if the field was deleted.
 */
export interface CustomValue<Field extends string | CustomField | null = string> {
  /** Absent until the value is stored. */
  uuid?: string;
  custom_field: Field;
  /** The type of the record that `object_id` identifies. "people" for a person. */
  content_type: string;
  /** The id of the person or company, as text. */
  object_id: string;
  value: string;
}
