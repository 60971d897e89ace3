import { FormControl, FormGroup, Validators, type AbstractControl } from '@angular/forms';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import {
  backgroundAddress,
  BUILT_IN_BACKGROUNDS,
  businessCardBackgroundUrl,
  EVENT_BACKGROUND,
} from '@shared/business-card/card-look';

const fieldList = (names: string[] | null | undefined) =>
  new FormControl(names ?? [], {
    nonNullable: true,
    validators: (control: AbstractControl) => Validators.required(control),
  });

/** The form holds a background as the address of its tile. */
export function generateEditForm(design: BusinessCardDesign) {
  return new FormGroup({
    profile_fields: fieldList(design.profile_fields),
    social_fields: fieldList(design.social_fields),
    background: new FormControl(backgroundAddress(design.background)),
    company_logo: new FormControl(design.company_logo),
    custom_background: new FormControl(design.custom_background),
    custom_card_color: new FormControl(design.custom_card_color),
    custom_text_color: new FormControl(design.custom_text_color),
  });
}

/** The form's value as the server takes it: the background by name, and without what another choice covers. */
export function designToSave(value: BusinessCardDesign): BusinessCardDesign {
  if (value.custom_card_color) return { ...value, background: null, custom_background: null };
  if (value.custom_background) return { ...value, background: null };
  const builtIn = BUILT_IN_BACKGROUNDS.find((name) => businessCardBackgroundUrl(name) === value.background);
  return { ...value, background: value.background && (builtIn ?? EVENT_BACKGROUND) };
}
