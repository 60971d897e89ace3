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

// The long-polling fallback works by injecting scripts, which the content security policy forbids.
forceWebSockets();

export type PresenceClient = ReturnType<typeof createPresenceClient>;

/** Where the device keeps a login's sign-in. */
interface SignInRecord {
  read: () => unknown;
  write: (signIn: unknown) => void;
}

// Reached only through `import()`, and only by someone who is logged in. It is for one login.
export function createPresenceClient(
  { apiKey, projectId, databaseURL, emulator }: FirebaseSettings,
  record: SignInRecord,
) {
  const app = initializeApp({ apiKey, projectId, databaseURL });
  const auth = initializeAuth(app, { persistence: keptIn(record) });
  const database = getDatabase(app);
  if (emulator) {
    connectAuthEmulator(auth, `http://${emulator.host}:${emulator.port}`, { disableWarnings: true });
    connectDatabaseEmulator(database, emulator.host, emulator.port);
  }

  return {
    /** The token is good for an hour. After that, only a sign-in that the device has kept goes on. */
    signIn: async (token: string) => {
      await auth.authStateReady();
      const kept = auth.currentUser?.uid;
      return kept && kept === ownerOf(token) ? kept : (await signInWithCustomToken(auth, token)).user.uid;
    },
    close: async () => {
      // Otherwise, the library would go on renewing the sign-in.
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
 * The library's own store loses the sign-in with `signOut`, but here it has to outlast the opening of another event,
 * and a tab that signs out late, when the next user is there. It ends with its login. A store's methods are not in the
 * types.
 */
function keptIn(record: SignInRecord): Persistence {
  return class {
    static readonly type = 'LOCAL';
    readonly type = 'LOCAL';
    readonly _isAvailable = () => Promise.resolve(true);
    // The key names the project, which refuses another's sign-ins.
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

function ownerOf(token: string): unknown {
  const [, claims = ''] = token.split('.');
  try {
    return (JSON.parse(atob(claims.replaceAll('-', '+').replaceAll('_', '/'))) as { uid?: unknown }).uid;
  } catch {
    return undefined;
  }
}
