import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { AUTH_STORAGE_KEYS } from '@core/storage/auth-storage-keys';
import { StorageService } from '@core/storage/storage.service';
import type { NoteContent } from '@features/notes/data/note.model';

/**
 * What is typed for new notes, by session. It is on the device until it is saved, discarded or the login ends, since
 * phones reload pages by themselves. Every tab shares it, so it is read afresh each time.
 */
@Service()
export class NewNotesService {
  private readonly appName = injectAppName();
  private readonly login = inject(CurrentLoginService);
  private readonly storage = inject(StorageService);
  private readonly storedLogin = inject(StoredLoginService);

  find(sessionId: number): NoteContent | undefined {
    return this.isOwn() ? this.readAll()[sessionId] : undefined;
  }

  keep(sessionId: number, content: NoteContent | undefined): void {
    // A form also closes after a logout, which must leave nothing behind.
    if (this.isOwn() && (content || this.find(sessionId)))
      this.storage.setStorageItem(this.key(), { ...this.readAll(), [sessionId]: content });
  }

  /** Another tab may have logged out since, or in as somebody else, whose notes the device then holds. */
  private isOwn(): boolean {
    return this.storedLogin.read(this.appName())?.user.username === this.login.userAuthInfo()?.user.username;
  }

  private readAll() {
    return (this.storage.getFromStorage(this.key()) ?? {}) as Partial<Record<number, NoteContent>>;
  }

  private key(): string {
    return AUTH_STORAGE_KEYS.newNotes(this.appName());
  }
}
