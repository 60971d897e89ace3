import { inject, InjectionToken, provideEnvironmentInitializer, type EnvironmentProviders } from '@angular/core';
import type { TitleSelectorKey } from '@core/routing/route-data';
import type { Selector } from '@ngrx/store';

type TitleSelector = Selector<object, string | null | undefined>;

export const TITLE_SELECTORS = new InjectionToken('TITLE_SELECTORS', {
  factory: () => new Map<TitleSelectorKey, TitleSelector>(),
});

/** Supplies the selector behind a route's `title.fromSelector`. It goes beside the slice's own provider. */
export function provideTitleSelector(key: TitleSelectorKey, selector: TitleSelector): EnvironmentProviders {
  return provideEnvironmentInitializer(() => inject(TITLE_SELECTORS).set(key, selector));
}
