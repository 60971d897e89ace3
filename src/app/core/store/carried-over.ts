import type { ActionReducer } from '@ngrx/store';
import { AppCoreActions } from '../app-core/app-core.actions';
import { LOGIN_ENDED } from '../authentication/login-ended';
import { tabRecord } from '../scripts/tab-record';

type Fields = Partial<Record<string, unknown>>;

/** Where the store holds such words: an object within a slice. The rest is in the maps of `injectPersonalMap`. */
const TYPED = { activityFeed: ['unsent', 'drafts'] } as const;
const TYPED_SLICES = Object.keys(TYPED) as (keyof typeof TYPED)[];

const endings = new Set<string>(LOGIN_ENDED.map(({ type }) => type));

interface Carried {
  /** The event and the person whose words they are. */
  owner: string;
  slices: Fields;
  maps: Partial<Record<string, [unknown, unknown][]>>;
}

function ownerOf(state: object): string | undefined {
  const { authentication } = state as {
    authentication?: { eventName?: string; authenticatedPerson?: { id: number } };
  };
  const person = authentication?.authenticatedPerson;
  return person && `${authentication.eventName} ${person.id}`;
}

const fieldsAt = (holder: unknown, path: readonly string[]) =>
  path.reduce((fields, name) => (fields[name] ?? {}) as Fields, holder as Fields);

function withFieldsAt(holder: Fields, [name = '', ...path]: readonly string[], more: Fields): Fields {
  const inner = holder[name] as Fields;
  return { ...holder, [name]: path.length > 0 ? withFieldsAt(inner, path, more) : { ...more, ...inner } };
}

/** What was typed and not sent outlives the document when the app has to be loaded anew, as after a release. */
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
    const kept: Carried = { owner, slices: { ...this.carried?.slices }, maps: { ...this.carried?.maps } };
    for (const name of TYPED_SLICES) {
      const slice = (state as Fields)[name];
      if (slice) kept.slices[name] = fieldsAt(slice, TYPED[name]);
    }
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
      return this.withTyped(reducer(state, action));
    };

  private read(): Carried | undefined {
    return this.record.read() as Carried | undefined;
  }

  private forget(): void {
    this.carried = undefined;
    this.record.remove();
  }

  private withTyped<State extends object>(state: State): State {
    const owner = ownerOf(state);
    this.isOwnerHere = !!owner && owner === this.carried?.owner;
    if (owner && !this.isOwnerHere) this.carried = undefined;
    if (!this.carried || !this.isOwnerHere) return state;
    for (const [name, map] of this.maps) this.fill(name, map);

    const { slices } = this.carried;
    const changed: Fields = { ...state };
    for (const name of TYPED_SLICES) {
      const [slice, fields] = [changed[name], slices[name]];
      // A page's slice comes with the page.
      if (!slice || !fields) continue;
      changed[name] = withFieldsAt(slice, TYPED[name], fields);
      slices[name] = undefined;
    }
    return changed as State;
  }

  private fill(name: string, map: Map<unknown, unknown>): void {
    const { maps = {} } = this.carried ?? {};
    for (const [key, value] of maps[name] ?? []) if (!map.has(key)) map.set(key, value);
    maps[name] = undefined;
  }
}

export const carriedOver = new CarriedOver();
