import type { SocialInfo } from '@core/api/models/social-info.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import type { BusinessCardSettings } from './business-card.model';

export const BusinessCardsActions = createActionGroup({
  source: 'Business Cards',
  events: {
    'Get My Card Design': emptyProps(),
    'Get My Card Design Success': props<{ design: BusinessCardDesign }>(),
    'Get My Card Design Failure': props<{ error: unknown }>(),
    'Get Social Info': emptyProps(),
    'Get Social Info Success': props<{ socialInfo: SocialInfo[] }>(),
    'Get Social Info Failure': props<{ error: unknown }>(),
    'Exchange Business Card Success': emptyProps(),
    'Exchange Business Card Failure': props<{ error: unknown }>(),
  },
});

export const UserBusinessCardsEditPageActions = createActionGroup({
  source: 'User Business Cards Edit Page',
  events: {
    'Enter Page': emptyProps(),
    'Leave Page': emptyProps(),
    'Save My Card': emptyProps(),
    'Save My Card Success': props<{ design: BusinessCardDesign }>(),
    'Save My Card Failure': props<{ error: unknown }>(),
    'Get App Business Card Settings': emptyProps(),
    'Get App Business Card Settings Success': props<{ settings: BusinessCardSettings }>(),
    'Get App Business Card Settings Failure': props<{ error: unknown }>(),
    'Get App Business Card Design': emptyProps(),
    'Get App Business Card Design Success': props<{ design: BusinessCardDesign }>(),
    'Get App Business Card Design Failure': props<{ error: unknown }>(),
  },
});
