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

/** The draft's content must be serialisable as JSON, because the browser's storage holds only text. */
interface Draft extends DraftVersions<unknown> {
  place: string;
  record: RecordId;
}

/** The `writer` is the id of the person who typed the draft. A visitor's draft has none until the visitor logs in. */
type StoredDraft = Draft & { writer?: number };

/**
 * Holds all unsaved drafts. They are kept in this browser tab, and survive a reload, because a phone may discard the
 * page at any time. A logout or another user's login deletes them. If the server rejects the stored credentials, the
 * drafts are kept, in case the same person logs in again. Forms use this store through `injectDrafts`.
 */
@Service()
export class DraftStore {
  private readonly app = inject(ApplicationRef);
  private readonly appName = injectAppName();
  private readonly storage = inject(StorageService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  /**
   * The id of the person who owns new drafts. Resets when another event opens. If the server rejects the user's
   * credentials, `handleAction` keeps the id until the next navigation.
   */
  private readonly writerId = linkedSignal<string, number | undefined>({
    source: this.appName,
    computation: () => undefined,
  });
  /**
   * Whether the app has only one window, as native builds and apps on a phone's home screen do. Drafts then survive
   * even if Android or iOS closes the whole app, such as while the camera is open.
   */
  private readonly outlivesTab = inject(DeviceService).hasOneWindow();
  private readonly draftStorage = computed(() =>
    tabStorage(AUTH_STORAGE_KEYS.drafts(this.appName()), { outlivesTab: this.outlivesTab }),
  );
  private readonly storedDrafts = linkedSignal(() => this.read());

  constructor() {
    inject<Actions<Action & { staysInPortal?: boolean }>>(Actions)
      .pipe(takeUntilDestroyed())
      .subscribe((action) => this.handleAction(action));
    // The browser's Back button may restore this document from the back/forward cache. The drafts in storage are then
    // newer than the drafts in memory.
    fromEvent<PageTransitionEvent>(inject(WindowToken), 'pageshow')
      .pipe(
        filter(({ persisted }) => persisted),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.storedDrafts.set(this.read()));
  }

  /**
   * Returns the drafts of a record, newest first. A record has several drafts if the user also typed as a visitor
   * before logging in. `put` replaces all of them, and `remove` removes all. Call `find` in a template or computed
   * signal to track changes.
   */
  find(place: string, record: RecordId): readonly Draft[] {
    return this.storedDrafts().filter((draft) => this.isOf(draft, place, record));
  }

  put(draft: Draft): void {
    this.write([{ ...draft, writer: this.writerId() }, ...this.withoutDraftsOf(draft.place, draft.record)]);
  }

  remove(place: string, record: RecordId): void {
    if (this.find(place, record).length > 0) this.write(this.withoutDraftsOf(place, record));
  }

  /** Moves the drafts of the record `from` to the record `to`, which also keeps its own drafts. */
  move(place: string, from: RecordId, to: RecordId): void {
    if (this.find(place, from).length > 0)
      this.write(
        this.storedDrafts().map((draft) => (this.isOf(draft, place, from) ? { ...draft, record: to } : draft)),
      );
  }

  /** Updates the form fields before the next key press, which would otherwise save a field's outdated text. */
  renderImmediately(): void {
    queueMicrotask(() => this.app.tick());
  }

  /** After each NgRx action, decides who owns the text typed from now on, and which drafts to keep. */
  private handleAction({ type, staysInPortal }: Action & { staysInPortal?: boolean }): void {
    const person = this.person()?.id;
    // With `staysInPortal`, the user has only cancelled the login, or declined the terms, so the drafts are kept.
    if (type === AuthenticationActions.logout.type && !staysInPortal) {
      this.writerId.set(undefined);
      this.write([]);
    } else if (person !== undefined) {
      if (person !== this.writerId()) this.assignDraftsTo(person);
    } else if (type === routerNavigatedAction.type) {
      this.writerId.set(undefined);
    } else if (type === AuthenticationApiActions.initialiseAuthenticationSuccess.type && !this.isLoginRejected()) {
      // Keeps only visitors' drafts. Nobody is logged in, and the server hasn't rejected a login. So the user has
      // probably logged out in another tab while this tab was closed or suspended.
      this.write(this.storedDrafts().filter(({ writer }) => writer === undefined));
    }
  }

  private assignDraftsTo(writer: number): void {
    this.writerId.set(writer);
    const remainingDrafts = this.storedDrafts().filter((draft) => [undefined, writer].includes(draft.writer));
    this.write(remainingDrafts.map((draft) => ({ ...draft, writer })));
  }

  private isLoginRejected(): boolean {
    return !!this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRejected(this.appName()));
  }

  private withoutDraftsOf(place: string, record: RecordId): readonly StoredDraft[] {
    return this.storedDrafts().filter((draft) => !this.isOf(draft, place, record));
  }

  private isOf(draft: StoredDraft, place: string, record: RecordId): boolean {
    return draft.place === place && draft.record === record && draft.writer === this.writerId();
  }

  private read(): readonly StoredDraft[] {
    return (this.draftStorage().read() ?? []) as readonly StoredDraft[];
  }

  private write(drafts: readonly StoredDraft[]): void {
    this.storedDrafts.set(drafts);
    if (drafts.length > 0) this.draftStorage().write(drafts);
    else this.draftStorage().remove();
  }
}
