import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** Returns a function that translates a key into the current language. Templates use the `translate` pipe instead. */
export function injectText(): (key: string, params?: Record<string, unknown>) => string {
  const translate = inject(TranslateService);
  return (key, params) => translate.instant(key, params) as string;
}
