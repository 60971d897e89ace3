import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';

/**
 * Whether a module type has its own page. Direct links and unknown types don't. `abstracts` (posters) has one only in
 * experimental mode.
 */
export const hasPage = (type: string): type is keyof typeof MODULE_ROUTE_PATHS =>
  Object.hasOwn(MODULE_ROUTE_PATHS, type) && (type !== 'abstracts' || ExperimentalModeService.isExperimentalModeOn());
