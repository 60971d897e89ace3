import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';

/** What the user typed and the server has not taken yet, by record, for as long as the login lasts. */
export function injectUnsentTexts(): Map<number, string> {
  const texts = new Map<number, string>();
  inject(AuthenticationFacadeService)
    .loginEnded$.pipe(takeUntilDestroyed())
    .subscribe(() => texts.clear());
  return texts;
}
