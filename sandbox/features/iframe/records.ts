import type { IframeModuleSettings } from '@features/content/iframe/data/iframe.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';

export const iframeModulesOf = eventState(({ platform }): IframeModuleSettings[] => [
  { module: MODULE_IDS.iframe, iframe_url: `${platform.thirdPartyOrigin}/outside/travel-planner/` },
]);
