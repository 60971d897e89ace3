import { inject, InjectionToken, provideEnvironmentInitializer, type EnvironmentProviders } from '@angular/core';
import type { TitleSelectorKey } from '@core/routing/route-data';
import type { Selector } from '@ngrx/store';

type TitleSelector = Selector<object, string | null | undefined>;

export const TITLE_SELECTORS = new InjectionToken('TITLE_SELECTORS', {
  factory: () => new Map<TitleSelectorKey, TitleSelector>(),
});

/** Provides the selector for a route's `title.fromSelector`. Add it next to the provider of the selector's slice. */
export function provideTitleSelector(key: TitleSelectorKey, selector: TitleSelector): EnvironmentProviders {
  return provideEnvironmentInitializer(() => inject(TITLE_SELECTORS).set(key, selector));
}
