import type { FirebaseSettings } from '@environments/environment.model';
import { deleteApp, initializeApp } from 'firebase/app';
import { connectAuthEmulator, initializeAuth, signInWithCustomToken, signOut, type Persistence } from 'firebase/auth';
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

// Disables the fallback to long polling, because it injects scripts, which the content security policy forbids.
forceWebSockets();

export type PresenceClient = ReturnType<typeof createPresenceClient>;

/** Stores the credentials for the presence database on this device. They are removed when the user's login ends. */
interface SignInRecord {
  read: () => unknown;
  write: (signIn: unknown) => void;
}

// Loaded only through `import()`, after a login. Each login gets its own client.
export function createPresenceClient(
  { apiKey, projectId, databaseURL, emulator }: FirebaseSettings,
  record: SignInRecord,
) {
  const app = initializeApp({ apiKey, projectId, databaseURL });
  const auth = initializeAuth(app, { persistence: persistIn(record) });
  const database = getDatabase(app);
  if (emulator) {
    connectAuthEmulator(auth, `http://${emulator.host}:${emulator.port}`, { disableWarnings: true });
    connectDatabaseEmulator(database, emulator.host, emulator.port);
  }

  return {
    /** Resolves to the user's id. Reuses a stored sign-in of the same user, because the token expires after an hour. */
    signIn: async (token: string) => {
      await auth.authStateReady();
      const storedUserId = auth.currentUser?.uid;
      return storedUserId && storedUserId === userIdOf(token)
        ? storedUserId
        : (await signInWithCustomToken(auth, token)).user.uid;
    },
    close: async () => {
      // Signs out first, because the library would otherwise keep renewing the sign-in.
      await signOut(auth);
      await deleteApp(app);
    },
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

/**
 * Stores the presence sign-in until the user's login ends. The library's own stores would remove it on `signOut`, which
 * also runs when another event opens, and which other tabs may run after the next user has logged in. The library also
 * calls the methods that start with an underscore, but its types lack them.
 */
function persistIn(record: SignInRecord): Persistence {
  return class {
    static readonly type = 'LOCAL';
    readonly type = 'LOCAL';
    readonly _isAvailable = () => Promise.resolve(true);
    // `key` contains the project's API key. So this never returns another project's sign-in, which would be rejected.
    readonly _get = (key: string) =>
      Promise.resolve((record.read() as Record<string, unknown> | undefined)?.[key] ?? null);
    readonly _set = (key: string, signIn: unknown) => {
      record.write({ [key]: signIn });
      return Promise.resolve();
    };
    readonly _remove = () => Promise.resolve();
    readonly _addListener = () => undefined;
    readonly _removeListener = () => undefined;
  };
}

function userIdOf(token: string): unknown {
  const [, claims = ''] = token.split('.');
  try {
    return (JSON.parse(atob(claims.replaceAll('-', '+').replaceAll('_', '/'))) as { uid?: unknown }).uid;
  } catch {
    return undefined;
  }
}
