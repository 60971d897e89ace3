import { businessCardBackgroundUrl, BusinessCardBackgroundEnum as Background } from '@shared/business-card/card-styles';
import type { ImageSelectionOption } from '../../ui/pickers/image-selection-picker.component';
import type { ToggleListOption } from '../../ui/pickers/toggle-list.component';

export const BUSINESS_CARD_PROFILE_FIELD_OPTIONS: ToggleListOption[] = [
  { label: 'USER_PROFILE_TITLE', value: 'title' },
  { label: 'USER_PROFILE_FIRST_NAME', value: 'first_name' },
  { label: 'USER_PROFILE_LAST_NAME', value: 'last_name' },
  { label: 'USER_PROFILE_SUFFIX', value: 'pronouns' },
  { label: 'USER_PROFILE_JOB_TITLE', value: 'job_title' },
  { label: 'USER_PROFILE_COMPANY', value: 'company' },
  { label: 'USER_PROFILE_PHONE_NUMBER', value: 'phone' },
  { label: 'USER_PROFILE_EMAIL', value: 'email' },
  { label: 'USER_PROFILE_LOCATION', value: 'location' },
  { label: 'USER_PROFILE_WEBSITE', value: 'website' },
  { label: 'USER_PROFILE_ADDRESS', value: 'address' },
];

export const BUSINESS_CARD_SOCIAL_FIELD_OPTIONS: ToggleListOption[] = [
  'Facebook',
  'Twitter',
  'LinkedIn',
  'YouTube',
  'Instagram',
  'Snapchat',
].map((label) => ({ label, value: label.toLowerCase() }));

export const BUSINESS_CARD_BACKGROUND_OPTIONS: ImageSelectionOption[] = [
  { label: 'BUSINESS_CARD_BACKGROUND_OPTION_TEAL', src: businessCardBackgroundUrl(Background.Teal) },
  { label: 'BUSINESS_CARD_BACKGROUND_OPTION_NAVY', src: businessCardBackgroundUrl(Background.Navy) },
  { label: 'BUSINESS_CARD_BACKGROUND_OPTION_BLUE', src: businessCardBackgroundUrl(Background.Blue) },
  { label: 'BUSINESS_CARD_BACKGROUND_OPTION_PURPLE', src: businessCardBackgroundUrl(Background.Purple) },
  { label: 'BUSINESS_CARD_BACKGROUND_OPTION_RED', src: businessCardBackgroundUrl(Background.Red) },
  { label: 'BUSINESS_CARD_BACKGROUND_OPTION_NO_BACKGROUND', src: null },
];
