import { FormControl, FormGroup, Validators, type AbstractControl } from '@angular/forms';
import { injectDrafts } from '@core/data/drafts/drafts';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import {
  resolveBackgroundUrl,
  BUILT_IN_BACKGROUNDS,
  businessCardBackgroundUrl,
  EVENT_BACKGROUND_NAME,
} from '@shared/business-card/card-styles';

const fieldList = (names: string[] | null | undefined) =>
  new FormControl(names ?? [], {
    nonNullable: true,
    validators: (control: AbstractControl) => Validators.required(control),
  });

/** Creates the edit form. The form's `background` is the URL of an image. The design has the image's name instead. */
export function generateEditForm(design: BusinessCardDesign) {
  return new FormGroup({
    profile_fields: fieldList(design.profile_fields),
    social_fields: fieldList(design.social_fields),
    background: new FormControl(resolveBackgroundUrl(design.background)),
    company_logo: new FormControl(design.company_logo),
    custom_background: new FormControl(design.custom_background),
    custom_card_color: new FormControl(design.custom_card_color),
    custom_text_color: new FormControl(design.custom_text_color),
  });
}

/** Returns the design with only the form's fields. The `background` is always a name, never a URL. */
export function normaliseDesign(design: BusinessCardDesign): BusinessCardDesign {
  const { background, ...others } = generateEditForm(design).getRawValue();
  const builtIn = BUILT_IN_BACKGROUNDS.find((name) => businessCardBackgroundUrl(name) === background);
  return { ...others, background: background && (builtIn ?? EVENT_BACKGROUND_NAME) };
}

/**
 * Returns the design to send, without hidden backgrounds. A colour hides all images, and an uploaded image hides a
 * built-in image.
 */
export function designToSave(design: BusinessCardDesign): BusinessCardDesign {
  const choices = normaliseDesign(design);
  if (choices.custom_card_color) return { ...choices, background: null, custom_background: null };
  return choices.custom_background ? { ...choices, background: null } : choices;
}

/** The user's unsaved changes to their card. If a field has also changed on the server, the user's value wins. */
export const injectCardDraft = () => injectDrafts<BusinessCardDesign, 'own'>('business card', (_, mine) => mine);
