import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';

/**
 * A direct link has no page, and neither has a kind of module that this app does not know. Posters have one in
 * experimental mode only.
 */
export const hasPage = (type: string): type is keyof typeof MODULE_ROUTE_PATHS =>
  Object.hasOwn(MODULE_ROUTE_PATHS, type) && (type !== 'abstracts' || ExperimentalModeService.isExperimentalModeOn());
