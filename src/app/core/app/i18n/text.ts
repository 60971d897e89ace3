import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** For texts in code: returns a translation in the current language. Templates use the `translate` pipe. */
export function injectText(): (key: string, params?: Record<string, unknown>) => string {
  const translate = inject(TranslateService);
  return (key, params) => translate.instant(key, params) as string;
}
