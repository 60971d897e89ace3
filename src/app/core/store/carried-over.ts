import type { ActionReducer } from '@ngrx/store';
import { AppCoreActions } from '../app-core/app-core.actions';
import { LOGIN_ENDED } from '../authentication/login-ended';
import { tabRecord } from '../scripts/tab-record';

const endings = new Set<string>(LOGIN_ENDED.map(({ type }) => type));

interface Carried {
  /** The event and the person whose words they are. */
  owner: string;
  maps: Partial<Record<string, [unknown, unknown][]>>;
}

function ownerOf(state: object): string | undefined {
  const { authentication } = state as {
    authentication?: { eventName?: string; authenticatedPerson?: { id: number } };
  };
  const person = authentication?.authenticatedPerson;
  return person && `${authentication.eventName} ${person.id}`;
}

/**
 * What is in the maps of `injectPersonalMap` outlives the document when the app has to be loaded anew, as after a release.
 * Places that use `injectDrafts` need none of this.
 */
export class CarriedOver {
  private readonly record = tabRecord('carried-over');
  private readonly maps = new Map<string, Map<unknown, unknown>>();
  private carried = this.read();
  private isOwnerHere = false;
  private hasShownPage = false;

  keepMap(name: string, map: Map<unknown, unknown>): void {
    this.maps.set(name, map);
    if (this.isOwnerHere) this.fill(name, map);
  }

  /** To be called right before the document is replaced. */
  carryOver(state: object): void {
    const owner = ownerOf(state);
    if (!owner) return;
    // What came along the last time may still wait for its page to be opened.
    const kept: Carried = { owner, maps: { ...this.carried?.maps } };
    for (const [name, map] of this.maps) if (map.size > 0) kept.maps[name] = [...map];
    this.record.write(kept);
  }

  /** Until then the words may have to be brought back again, in yet another document or after a start that failed. */
  onPageShown(): void {
    if (this.hasShownPage) return;
    this.hasShownPage = true;
    this.record.remove();
  }

  /** Goes around the store: brings the words back once their writer is known to be logged in. */
  readonly bringBack =
    <State extends object>(reducer: ActionReducer<State>): ActionReducer<State> =>
    (state, action) => {
      if (action.type === AppCoreActions.initialiseApp.type) {
        // It empties what has been brought back before.
        if (!this.hasShownPage) this.carried = this.read();
      } else if (endings.has(action.type)) this.forget();
      const next = reducer(state, action);
      this.bringBackTo(ownerOf(next));
      return next;
    };

  private read(): Carried | undefined {
    return this.record.read() as Carried | undefined;
  }

  private forget(): void {
    this.carried = undefined;
    this.record.remove();
  }

  private bringBackTo(owner: string | undefined): void {
    this.isOwnerHere = !!owner && owner === this.carried?.owner;
    if (owner && !this.isOwnerHere) this.carried = undefined;
    if (this.isOwnerHere) for (const [name, map] of this.maps) this.fill(name, map);
  }

  private fill(name: string, map: Map<unknown, unknown>): void {
    const { maps = {} } = this.carried ?? {};
    for (const [key, value] of maps[name] ?? []) if (!map.has(key)) map.set(key, value);
    maps[name] = undefined;
  }
}

export const carriedOver = new CarriedOver();
