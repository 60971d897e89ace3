import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';

/**
 * Whether a type of module has a page. Direct links and unknown types have none. Posters only have a page in
 * experimental mode.
 */
export const hasPage = (type: string): type is keyof typeof MODULE_ROUTE_PATHS =>
  Object.hasOwn(MODULE_ROUTE_PATHS, type) && (type !== 'abstracts' || ExperimentalModeService.isExperimentalModeOn());
