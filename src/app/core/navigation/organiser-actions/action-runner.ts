import { InjectionToken, type Injector, type Provider, type Type } from '@angular/core';
import type { ActionModel, WireValue } from '@core/api/models/api-models';

/** Lets a feature run one kind of action, whose value is the id of one of the feature's records. */
interface ActionRunner {
  kind: WireValue<typeof ActionModel.ActionEnum>;
  run: (id: number, injector: Injector) => Promise<unknown>;
}

export const ACTION_RUNNERS = new InjectionToken<ActionRunner[]>('Action runners', { factory: () => [] });

/**
 * `load` imports the service that runs the action, so that its code loads only on first use. Provide the service in the
 * root injector.
 */
export function provideActionRunner<Runner>(
  kind: ActionRunner['kind'],
  load: () => Promise<Type<Runner>>,
  run: (service: Runner, id: number) => unknown,
): Provider {
  const runner: ActionRunner = { kind, run: async (id, injector) => run(injector.get(await load()), id) };
  return { provide: ACTION_RUNNERS, useValue: runner, multi: true };
}
