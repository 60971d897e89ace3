import type { FirebaseSettings } from '@environments/environment.model';
import { initializeApp } from 'firebase/app';
import {
  connectAuthEmulator,
  initializeAuth,
  inMemoryPersistence,
  signInWithCustomToken,
  signOut,
} from 'firebase/auth';
import {
  connectDatabaseEmulator,
  forceWebSockets,
  getDatabase,
  onValue,
  ref,
  serverTimestamp,
  set,
} from 'firebase/database';
import { Observable } from 'rxjs';

export type PresenceClient = ReturnType<typeof createPresenceClient>;

// Reached only through `import()`, and only by someone who is logged in.
export function createPresenceClient({ apiKey, projectId, databaseURL, emulator }: FirebaseSettings) {
  // The long-polling fallback works by injecting scripts, which the content security policy forbids.
  forceWebSockets();
  const app = initializeApp({ apiKey, projectId, databaseURL });
  // The platform's login signs in afresh at every start, so no credential needs to rest on the device.
  const auth = initializeAuth(app, { persistence: inMemoryPersistence });
  const database = getDatabase(app);
  if (emulator) {
    connectAuthEmulator(auth, `http://${emulator.host}:${emulator.port}`, { disableWarnings: true });
    connectDatabaseEmulator(database, emulator.host, emulator.port);
  }

  return {
    signIn: async (token: string) => (await signInWithCustomToken(auth, token)).user.uid,
    signOut: () => signOut(auth),
    stamp: (path: string) => set(ref(database, path), serverTimestamp()),
    exists: (path: string) =>
      new Observable<boolean>((subscriber) =>
        onValue(
          ref(database, path),
          (entry) => subscriber.next(entry.exists()),
          (error) => subscriber.error(error),
        ),
      ),
  };
}
