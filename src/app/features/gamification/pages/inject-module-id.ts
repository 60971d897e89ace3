import type { Signal } from '@angular/core';
import { onModulePage } from '@shared/page-hooks/on-module-page';

/** The module's id, for a tab that only shows what the module page has loaded. */
export function injectModuleId(): Signal<number> {
  return onModulePage({ enter: () => undefined });
}
