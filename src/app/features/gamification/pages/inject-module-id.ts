import type { Signal } from '@angular/core';
import { onModulePage } from '@shared/page-hooks/on-module-page';

/** Returns the module's id, for tabs that only show data that the module page has loaded. */
export function injectModuleId(): Signal<number> {
  return onModulePage({ enter: () => undefined });
}
