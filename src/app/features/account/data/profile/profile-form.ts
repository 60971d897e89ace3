import { FormControl, FormGroup, FormRecord, Validators, type ValidatorFn } from '@angular/forms';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { injectDrafts } from '@core/data/drafts/drafts';
import { joinInLine, joinParagraphs } from '@core/data/drafts/merge-changes';
import { keepCaret } from '@core/interaction/keep-caret';
import { CustomValidators } from '@shared/forms/validators';
import { fieldsOf } from './displayed-fields';
import type { ProfileLists } from './user-profile.actions';

/** Each label is a translation key, and also the text to show if there is no translation. */
export const SOCIAL_MEDIA_SITES = [
  { site: 'facebook', label: 'Facebook' },
  { site: 'twitter', label: 'Twitter' },
  { site: 'linkedin', label: 'Linkedin' },
  { site: 'snapchat', label: 'Snapchat' },
  { site: 'instagram', label: 'Instagram' },
  { site: 'youtube', label: 'Youtube' },
];

const WEB_ADDRESS = /^(?:https?:\/\/|www\.)[a-zA-Z\d](?:[a-zA-Z\d-]*[a-zA-Z\d])?\.\S{2,}$/;

const url: ValidatorFn = ({ value }) => (!value || WEB_ADDRESS.test(String(value).trim()) ? null : { url: true });
const notBlank = CustomValidators.notWhitespaceValidator();
const standardValidators = [Validators.maxLength(256), notBlank];

function text(value: string | null | undefined, validators: ValidatorFn[] = [], disabled = false) {
  return new FormControl({ value: value ?? '', disabled }, { nonNullable: true, validators });
}

function flag(value: boolean | null | undefined, disabled = false) {
  return new FormControl({ value: value ?? false, disabled }, { nonNullable: true });
}

/** In the form's `person` group, each control has the same name as its field in the person's record. */
export function createProfileForm(person: AuthenticatedPerson, { customFields, socialInfo }: ProfileLists) {
  const details = new FormGroup({
    app_picture: text(person.app_picture),
    title: text(person.title, standardValidators),
    first_name: text(person.first_name, [Validators.required, ...standardValidators]),
    last_name: text(person.last_name, [Validators.required, ...standardValidators]),
    pronouns: text(person.pronouns, [Validators.maxLength(30)]),
    email: text(person.email),
    show_email: flag(person.show_email),
    job_title: text(person.job_title, standardValidators),
    company: text(person.company, standardValidators),
    about: text(person.about, [Validators.maxLength(4000), notBlank]),
    website: text(person.website, [Validators.maxLength(256), url]),
    phone: text(person.phone, [Validators.maxLength(20), notBlank]),
    show_phone: flag(person.show_phone, !person.phone),
    address: text(person.address, standardValidators),
    location: text(person.location, standardValidators),
  });

  const { phone, show_phone } = details.controls;
  phone.valueChanges.subscribe((number) => (number ? show_phone.enable() : show_phone.disable()));

  const socialMedia = SOCIAL_MEDIA_SITES.map(
    ({ site }) => [site, text(socialInfo.find((link) => link.site === site)?.info, [notBlank])] as const,
  );
  const ownFields = customFields
    .flatMap(fieldsOf)
    .map(
      ({ uuid, childValue, data_type, editable }) =>
        [uuid, text(childValue?.value, [data_type === 'url' ? url : notBlank], editable === 'admin')] as const,
    );
  return new FormGroup({
    person: details,
    socialMedia: new FormRecord(Object.fromEntries(socialMedia)),
    customFields: new FormRecord(Object.fromEntries(ownFields)),
  });
}

type ProfileForm = ReturnType<typeof createProfileForm>;

/** The form's values, keyed by the control's path, such as `person.title`. */
export type ProfileContent = Record<string, string | boolean>;

export function contentOf(form: ProfileForm): ProfileContent {
  const fields = Object.entries(form.getRawValue()).flatMap(([group, values]) =>
    Object.entries(values).map(([name, value]) => [`${group}.${name}`, value] as const),
  );
  return Object.fromEntries(fields);
}

/** Sets only the controls whose value differs from `content`. */
export function fillForm(form: ProfileForm, content: ProfileContent): void {
  for (const [path, value] of Object.entries(content)) {
    const control = form.get(path);
    if (control && control.value !== value) keepCaret(() => control.setValue(value));
  }
}

/**
 * The draft of the user's profile. If another device has changed the same text, joins both versions: HTML as
 * paragraphs, other text on one line. If both devices have changed the picture, keeps this device's picture.
 */
export const injectProfileDraft = () =>
  injectDrafts<ProfileContent, 'own'>('profile', (theirs, mine, path) => {
    if (path === 'person.app_picture') return mine;
    return (theirs.startsWith('<') ? joinParagraphs : joinInLine)(theirs, mine, path);
  });
