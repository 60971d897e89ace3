import { inject, Service } from '@angular/core';
import { AUTH_STORAGE_KEYS } from '../storage/auth-storage-keys';
import { StorageService } from '../storage/storage.service';
import type { UserAuthInfo } from './authentication.model';

/** Earlier versions kept one login for all events. */
const LEGACY_KEY = 'pv-token';

/** What may be found on the device: a record of this version, of an earlier one, or a damaged one. */
type StoredLogin = Partial<UserAuthInfo> & { refresh_token?: string };

/** An event's login as the device keeps it. */
@Service()
export class StoredLoginService {
  private readonly storage = inject(StorageService);

  read(appName: string): UserAuthInfo | undefined {
    const { user, auth, meta } = this.find(appName) ?? {};
    if (!user || typeof auth?.token !== 'string') return undefined;
    return { user, auth, meta: meta ?? { mfa_required: false, has_mfa_device: false } };
  }

  readRefreshToken(appName: string): string | undefined {
    const stored = this.find(appName);
    return stored?.auth?.refresh_token ?? stored?.refresh_token;
  }

  write(appName: string, userAuthInfo: UserAuthInfo): void {
    this.storage.put(AUTH_STORAGE_KEYS.appUserAuthInfo(appName), userAuthInfo);
  }

  remove(appName: string): void {
    this.storage.clear(LEGACY_KEY);
    this.storage.clear(AUTH_STORAGE_KEYS.appUserAuthInfo(appName));
  }

  private find(appName: string) {
    const stored = this.storage.get(AUTH_STORAGE_KEYS.appUserAuthInfo(appName)) ?? this.storage.get(LEGACY_KEY);
    return stored as StoredLogin | undefined;
  }
}
