import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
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
  private readonly storage = inject(StorageService);

  find(sessionId: number): NoteContent | undefined {
    return this.readAll()[sessionId];
  }

  keep(sessionId: number, content: NoteContent | undefined): void {
    // A form also closes after a logout, which must leave nothing behind.
    if (content || this.find(sessionId))
      this.storage.setStorageItem(this.key(), { ...this.readAll(), [sessionId]: content });
  }

  private readAll() {
    return (this.storage.getFromStorage(this.key()) ?? {}) as Partial<Record<number, NoteContent>>;
  }

  private key(): string {
    return AUTH_STORAGE_KEYS.newNotes(this.appName());
  }
}
