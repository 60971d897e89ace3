/** The fields that hold a list in every record that has them. `location` does so in some only, so they say it themselves. */
const LISTS = new Set(
  (
    'actions authors challenges choices columns comments companies company_groups content_panels custom_fields custom_values device_ids ' +
    'document_groups documents fields filters groups images intermissions invited_users items languages likes locations ' +
    'more mute_feedposts_from participant_groups peers people peoplegroups personal_agenda pindrops pollgroups polls presenters ' +
    'providers qandas read_by representatives results session_participation sessions social socialinfo speakers statuses ' +
    'tab_menu_items tags tracks utc_start_times'
  ).split(' '),
);

/**
 * Takes out of all lists in an answer what is not there, such as a deleted person, and puts an empty list where one is
 * null. So an odd record costs its own row at most.
 */
export function mendLists(value: unknown): void {
  if (Array.isArray(value)) {
    for (let index = value.length - 1; index >= 0; index--) {
      if (value[index] === null) value.splice(index, 1);
      else mendLists(value[index]);
    }
  } else if (value && typeof value === 'object') {
    for (const [name, field] of Object.entries(value)) {
      if (field === null && LISTS.has(name)) Object.assign(value, { [name]: [] });
      else mendLists(field);
    }
  }
}
