import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { presenceDatabase } from '@environments/environment';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  distinctUntilChanged,
  EMPTY,
  map,
  of,
  switchMap,
  type Observable,
} from 'rxjs';
import type { PresenceClient } from './presence-client';

/**
 * Reads and writes the presence database, in which each device of a logged-in user has an entry under its id. A device
 * with an entry counts as online. The app never removes an entry, so the device counts as online forever.
 */
@Service()
export class FirebaseService {
  private readonly appName = injectAppName();
  private readonly storage = inject(StorageService);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly userId = new BehaviorSubject<string | undefined>(undefined);
  private client?: PresenceClient;
  private lastChange: Promise<unknown> = Promise.resolve();

  readonly isConfigured = presenceDatabase.apiKey !== '';

  signInWithToken(token: string): Promise<void> {
    const appName = this.appName();
    const key = AUTH_STORAGE_KEYS.presence(appName);
    return this.runInOrder(async () => {
      this.client ??= (await import('./presence-client')).createPresenceClient(presenceDatabase, {
        read: () => this.storage.getFromStorage(key),
        // Doesn't store the presence credentials if the user has logged out of the event in the meantime.
        write: (signIn) => {
          if (this.storedLogin.read(appName)) this.storage.setStorageItem(key, signIn);
        },
      });
      this.userId.next(await this.client.signIn(token));
    });
  }

  signOut(): Promise<void> {
    return this.runInOrder(async () => {
      this.userId.next(undefined);
      const client = this.client;
      this.client = undefined;
      await client?.close();
    });
  }

  async updatePresence(deviceId: string): Promise<void> {
    await this.client?.stamp(deviceId);
  }

  /** Whether any of the devices is online. Emits nothing for an empty list, or while this device is not signed in. */
  isOnline(deviceIds: readonly string[] = []): Observable<boolean> {
    return this.userId.pipe(
      distinctUntilChanged(),
      switchMap((userId) => (userId ? combineLatest(deviceIds.map((id) => this.getPresence(id))) : EMPTY)),
      map((devices) => devices.includes(true)),
    );
  }

  private getPresence(deviceId: string): Observable<boolean> {
    // A device counts as offline if its id is empty or contains characters such as "/", because the id would then
    // address another path in the database.
    if (!this.client || !/^[\w-]+$/.test(deviceId)) return of(false);
    return this.client.exists(deviceId).pipe(
      catchError((error: unknown) => {
        console.warn('A presence entry could not be read.', error);
        return of(false);
      }),
    );
  }

  /** Runs sign-ins and sign-outs one after the other, so that a slow sign-in can't finish after a later sign-out. */
  private runInOrder(change: () => Promise<void>): Promise<void> {
    const newChange = this.lastChange.then(change, change);
    this.lastChange = newChange;
    return newChange;
  }
}
