/** The fields that are lists in all records. Excludes `location`, which is a string or an object in some records. */
const ARRAY_FIELDS = new Set(
  (
    'actions authors challenges choices columns comments companies company_groups content_panels custom_fields custom_values device_ids ' +
    'document_groups documents fields filters groups images intermissions invited_users items languages likes locations ' +
    'more mute_feedposts_from participant_groups peers people peoplegroups personal_agenda pindrops pollgroups polls presenters ' +
    'providers qandas read_by representatives results session_participation sessions social socialinfo speakers statuses ' +
    'tab_menu_items tags tracks utc_start_times'
  ).split(' '),
);

/**
 * Removes null items, such as deleted people, from all lists in a response, and replaces null lists with empty ones. A
 * malformed record then affects only its own row.
 */
export function normaliseLists(value: unknown): void {
  if (Array.isArray(value)) {
    for (let index = value.length - 1; index >= 0; index--) {
      if (value[index] === null) value.splice(index, 1);
      else normaliseLists(value[index]);
    }
  } else if (value && typeof value === 'object') {
    for (const [name, field] of Object.entries(value)) {
      if (field === null && ARRAY_FIELDS.has(name)) Object.assign(value, { [name]: [] });
      else normaliseLists(field);
    }
  }
}
