import { ApplicationRef, computed, inject, linkedSignal, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { WindowToken } from '@core/device/browser/window.token';
import { DeviceService } from '@core/device/native/device.service';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { tabStorage } from '@core/device/storage/tab-storage';
import { Actions } from '@ngrx/effects';
import { routerNavigatedAction } from '@ngrx/router-store';
import { Store, type Action } from '@ngrx/store';
import { filter, fromEvent } from 'rxjs';
import type { DraftVersions } from './merge-changes';

export type RecordId = string | number;

/** Holds plain records, as the tab keeps them as text. */
interface Draft extends DraftVersions<unknown> {
  place: string;
  record: RecordId;
}

/** A visitor's words have no writer, until the visitor logs in. */
type StoredDraft = Draft & { writer?: number };

/**
 * What people have typed and not saved, in every place where they write. It stays in this window and outlives the
 * document, which a phone may drop at any moment. A logout and somebody else's login end it. After a login that the
 * server has forgotten, it waits for the same person. Forms use it through `injectDrafts`.
 */
@Service()
export class DraftStore {
  private readonly app = inject(ApplicationRef);
  private readonly appName = injectAppName();
  private readonly storage = inject(StorageService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  /**
   * Once the server has forgotten a login, its page may stay for a while. What is typed there is still the writer's.
   */
  private readonly writer = linkedSignal<string, number | undefined>({
    source: this.appName,
    computation: () => undefined,
  });
  /**
   * Where a phone ends the whole app and not only its page, as while the camera is open, the words outlive that too.
   */
  private readonly outlivesTab = inject(DeviceService).hasOneWindow();
  private readonly tabRecord = computed(() =>
    tabStorage(AUTH_STORAGE_KEYS.drafts(this.appName()), { outlivesTab: this.outlivesTab }),
  );
  private readonly storedDrafts = linkedSignal(() => this.read());

  constructor() {
    inject<Actions<Action & { staysInPortal?: boolean }>>(Actions)
      .pipe(takeUntilDestroyed())
      .subscribe((action) => this.handleAction(action));
    // Back to a page that the browser has kept. The tab has gone on meanwhile, and its record is newer than the page.
    fromEvent<PageTransitionEvent>(inject(WindowToken), 'pageshow')
      .pipe(
        filter(({ persisted }) => persisted),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.storedDrafts.set(this.read()));
  }

  /**
   * The newest first. There are several where somebody typed as a visitor before logging in again. The next change or
   * removal ends them all. To be followed in templates and computed signals.
   */
  find(place: string, record: RecordId): readonly Draft[] {
    return this.storedDrafts().filter((draft) => this.isOf(draft, place, record));
  }

  put(draft: Draft): void {
    this.write([{ ...draft, writer: this.writer() }, ...this.without(draft.place, draft.record)]);
  }

  remove(place: string, record: RecordId): void {
    if (this.find(place, record).length > 0) this.write(this.without(place, record));
  }

  /** Gives the drafts of one record to another. What that has already joins them. */
  move(place: string, from: RecordId, to: RecordId): void {
    if (this.find(place, from).length > 0)
      this.write(
        this.storedDrafts().map((draft) => (this.isOf(draft, place, from) ? { ...draft, record: to } : draft)),
      );
  }

  /** Fields show what has come or gone before the next key. Later, they would take that for a change to all of it. */
  renderImmediately(): void {
    queueMicrotask(() => this.app.tick());
  }

  /** Decides after each action whose the words are that are typed from now on, and which drafts stay. */
  private handleAction({ type, staysInPortal }: Action & { staysInPortal?: boolean }): void {
    const person = this.person()?.id;
    // "Cancel" on the login page is no logout of whoever has to log in again there.
    if (type === AuthenticationActions.logout.type && !staysInPortal) {
      this.writer.set(undefined);
      this.write([]);
    } else if (person !== undefined) {
      if (person !== this.writer()) this.handOver(person);
    } else if (type === routerNavigatedAction.type) {
      this.writer.set(undefined);
    } else if (type === AuthenticationApiActions.initialiseAuthenticationSuccess.type && !this.isLoginRejected()) {
      // Another tab has logged out while this one was closed or asleep.
      this.write(this.storedDrafts().filter(({ writer }) => writer === undefined));
    }
  }

  private handOver(writer: number): void {
    this.writer.set(writer);
    const own = this.storedDrafts().filter((draft) => [undefined, writer].includes(draft.writer));
    this.write(own.map((draft) => ({ ...draft, writer })));
  }

  private isLoginRejected(): boolean {
    return !!this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRejected(this.appName()));
  }

  private without(place: string, record: RecordId): readonly StoredDraft[] {
    return this.storedDrafts().filter((draft) => !this.isOf(draft, place, record));
  }

  private isOf(draft: StoredDraft, place: string, record: RecordId): boolean {
    return draft.place === place && draft.record === record && draft.writer === this.writer();
  }

  private read(): readonly StoredDraft[] {
    return (this.tabRecord().read() ?? []) as readonly StoredDraft[];
  }

  private write(drafts: readonly StoredDraft[]): void {
    this.storedDrafts.set(drafts);
    if (drafts.length > 0) this.tabRecord().write(drafts);
    else this.tabRecord().remove();
  }
}
