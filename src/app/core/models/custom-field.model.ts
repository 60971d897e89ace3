import type { CustomFieldModel, WireValue } from './api-models';

/** How the organiser wants a field's or a group's card to look. */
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
  /** Present where the field is embedded in a person or a company. */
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

/** One holder's value of one field. Embedded in a person or a company, the field comes with it, unless it has been deleted. */
export interface CustomValue<Field extends string | CustomField | null = string> {
  /** Absent until the value is stored. */
  uuid?: string;
  custom_field: Field;
  /** The kind of holder: "people" for persons. */
  content_type: string;
  /** The holder's id, as text. */
  object_id: string;
  value: string;
}
