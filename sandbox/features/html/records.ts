import type { HtmlModuleSettings } from '@features/content/html/data/html-module.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { homePage } from './home-page';

/** The content of each html module, by module id. */
export const htmlPagesOf = eventState(
  (event) => new Map<number, HtmlModuleSettings['html']>([[MODULE_IDS.home, homePage(event)]]),
);
