import { Service } from '@angular/core';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { designToSave } from './edit-form';

/** What was changed on the user's card and is not stored, as its form holds it. */
@Service()
export class CardDraftService {
  private readonly designs = injectPersonalMap<'own', BusinessCardDesign>('business card');

  find(): BusinessCardDesign | undefined {
    return this.designs.get('own');
  }

  keep(design: BusinessCardDesign): void {
    this.designs.set('own', design);
  }

  discard(): void {
    this.designs.clear();
  }

  /** What was changed while the card was being saved stays. */
  onSaved(saved: BusinessCardDesign): void {
    const draft = this.find();
    if (draft && isDeepEqual(designToSave(draft), saved)) this.discard();
  }
}
