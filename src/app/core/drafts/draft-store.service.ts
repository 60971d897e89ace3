import { computed, inject, linkedSignal, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Actions, ofType } from '@ngrx/effects';
import { routerNavigatedAction } from '@ngrx/router-store';
import { Store } from '@ngrx/store';
import { filter, fromEvent, Subject } from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { AuthenticationActions, AuthenticationApiActions } from '../authentication/authentication.actions';
import { AuthenticationSelectors } from '../authentication/authentication.selectors';
import { DeviceService } from '../native/device.service';
import { tabRecord } from '../scripts/tab-record';
import { AUTH_STORAGE_KEYS } from '../storage/auth-storage-keys';
import { StorageService } from '../storage/storage.service';
import { WindowToken } from '../window/window.token';

export type RecordId = string | number;

export interface Draft {
  place: string;
  record: RecordId;
  /** Plain records, as the tab keeps them as text. */
  content: unknown;
  /** What was stored when the typing began. Absent for what is new. */
  base?: unknown;
  /** What was last sent, until it is known whether the server has it. */
  sent?: unknown;
}

/** A visitor's words have no writer, until the visitor logs in. */
type Kept = Draft & { writer?: number };

/**
 * What people have typed and not saved, in every place where they write. It stays in this window and outlives the document,
 * which a phone may drop at any moment. A logout and somebody else's login end it. After a login that the server has
 * forgotten, it waits for the same person. Forms use it through `injectDrafts`.
 */
@Service()
export class DraftStore {
  readonly merged$ = new Subject<Pick<Draft, 'place' | 'record'>>();

  private readonly appName = injectAppName();
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  /** Once the server has forgotten a login, its page may stay for a while. What is typed there is still the writer's. */
  private readonly writer = linkedSignal<string, number | undefined>({
    source: this.appName,
    computation: () => undefined,
  });
  /** Where a phone ends the whole app and not only its page, as while the camera is open, the words outlive that too. */
  private readonly outlivesTab = inject(DeviceService).hasOneWindow();
  private readonly tab = computed(() =>
    tabRecord(AUTH_STORAGE_KEYS.drafts(this.appName()), { outlivesTab: this.outlivesTab }),
  );
  private readonly kept = linkedSignal(() => (this.tab().read() ?? []) as readonly Kept[]);

  constructor() {
    const storage = inject(StorageService);
    const actions$ = inject<Actions>(Actions);
    // Back to a page that the browser has kept. The tab has gone on meanwhile, and its record is newer than the page.
    fromEvent<PageTransitionEvent>(inject(WindowToken), 'pageshow')
      .pipe(
        filter(({ persisted }) => persisted),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.kept.set((this.tab().read() ?? []) as readonly Kept[]));
    actions$
      .pipe(
        ofType(AuthenticationActions.logout),
        // "Cancel" on the login page is no logout of whoever has to log in again there.
        filter(({ staysInPortal }) => !staysInPortal),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.writer.set(undefined);
        this.write([]);
      });
    actions$
      .pipe(
        ofType(routerNavigatedAction),
        filter(() => !this.person()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.writer.set(undefined));
    actions$
      .pipe(
        ofType(AuthenticationApiActions.initialiseAuthenticationSuccess),
        // Nobody is logged in, and the server has refused nothing. So another tab has logged out while this one was closed
        // or asleep, and the drafts go.
        filter(() => !this.person() && !storage.getFromStorage(AUTH_STORAGE_KEYS.loginRefused(this.appName()))),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.write(this.kept().filter(({ writer }) => writer === undefined)));
    inject(Store)
      .select(AuthenticationSelectors.selectAuthenticatedPerson)
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(({ id }) => this.handOver(id));
  }

  /**
   * The newest first. There are several where somebody typed as a visitor before logging in again. The next change or
   * removal ends them all. To be followed in templates and computed signals.
   */
  find(place: string, record: RecordId): readonly Draft[] {
    return this.kept().filter((draft) => this.isOf(draft, place, record));
  }

  put(draft: Draft): void {
    this.write([{ ...draft, writer: this.writer() }, ...this.without(draft.place, draft.record)]);
  }

  remove(place: string, record: RecordId): void {
    if (this.find(place, record).length > 0) this.write(this.without(place, record));
  }

  private handOver(writer: number): void {
    this.writer.set(writer);
    const isOthers = (draft: Kept) => ![undefined, writer].includes(draft.writer);
    const kept = this.kept();
    if (kept.some((draft) => draft.writer !== writer))
      this.write(kept.filter((draft) => !isOthers(draft)).map((draft) => ({ ...draft, writer })));
  }

  private without(place: string, record: RecordId): readonly Kept[] {
    return this.kept().filter((draft) => !this.isOf(draft, place, record));
  }

  private isOf(draft: Kept, place: string, record: RecordId): boolean {
    return draft.place === place && draft.record === record && draft.writer === this.writer();
  }

  private write(drafts: readonly Kept[]): void {
    this.kept.set(drafts);
    if (drafts.length > 0) this.tab().write(drafts);
    else this.tab().remove();
  }
}
