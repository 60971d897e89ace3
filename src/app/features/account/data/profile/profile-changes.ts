import type { CustomValue } from '@core/api/models/custom-field.model';
import type { SocialInfo } from '@core/api/models/social-info.model';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { fieldsOf, PEOPLE_FIELD_TYPE, type DisplayedField } from './displayed-fields';
import { createProfileForm, fillForm, type ProfileContent } from './profile-form';
import type { ProfileLists } from './user-profile.actions';

export interface Profile {
  person: AuthenticatedPerson;
  lists: ProfileLists;
}

/**
 * The fields to save. Contains only those that the user has changed, so that a save doesn't undo changes by others,
 * such as the organiser.
 */
interface ProfileChanges {
  details: Partial<AuthenticatedPerson>;
  socialInfo: SocialInfo[];
  customFieldValues: CustomValue[];
}

export function profileChanges(content: ProfileContent, { person, lists }: Profile): ProfileChanges {
  const form = createProfileForm(person, lists);
  const stored = form.getRawValue();
  fillForm(form, content);
  const draft = form.getRawValue();
  // Pasted URLs often end with a space.
  draft.person.website = draft.person.website.trim();
  return {
    details: changedDetails(draft.person, stored.person),
    socialInfo: changedLinks(draft.socialMedia, lists.socialInfo, person.id),
    customFieldValues: changedValues(draft.customFields, lists.customFields.flatMap(fieldsOf), person.id),
  };
}

function changedDetails<Details extends Partial<AuthenticatedPerson>>(draft: Details, stored: Details) {
  const names = Object.keys(draft) as (keyof Details)[];
  return Object.fromEntries(
    names.filter((name) => draft[name] !== stored[name]).map((name) => [name, draft[name]]),
  ) as Partial<Details>;
}

/**
 * Returns the links that the user has changed. A cleared link has an empty `info`. `draft` maps each site to the user's
 * input.
 */
function changedLinks(draft: Record<string, string>, stored: readonly SocialInfo[], personId: number): SocialInfo[] {
  return Object.entries(draft).flatMap(([site, info]) => {
    const link = stored.find((candidate) => candidate.site === site);
    if (info === (link?.info ?? '')) return [];
    return link ? [{ uuid: link.uuid, site, info, profile: link.profile }] : [{ site, info, profile: personId }];
  });
}

/** Returns the changed values, except those that only administrators may change. `draft` is keyed by field uuid. */
function changedValues(
  draft: Partial<Record<string, string>>,
  fields: readonly DisplayedField[],
  personId: number,
): CustomValue[] {
  return fields.flatMap(({ uuid: custom_field, data_type, editable, childValue: stored }) => {
    const value = data_type === 'url' ? draft[custom_field]?.trim() : draft[custom_field];
    if (editable === 'admin' || value === undefined || value === (stored?.value ?? '')) return [];
    return stored
      ? [{ uuid: stored.uuid, custom_field, content_type: stored.content_type, object_id: stored.object_id, value }]
      : [{ custom_field, content_type: PEOPLE_FIELD_TYPE, object_id: String(personId), value }];
  });
}
