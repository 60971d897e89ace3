// The app loads as two scripts in parallel: this one with the framework, and the app's own part (`shell/bootstrap.ts`).
// Each is initialised as soon as it has loaded.
import { ensureStyles } from '@core/device/scripts/ensure-styles';
import { failFast, importScript, ScriptLoadError } from '@core/device/scripts/import-script';
import { stopStartWatchdog, reloadWhenAvailable } from '@core/device/scripts/reload-when-available';
import { warmUp } from './warm-up';

Object.assign(globalThis, { pvImport: importScript });
stopStartWatchdog();

// Warms up the browser while the app's own part loads. If a service worker has cached that part, it loads too fast for
// a warm-up to help.
if (!(navigator.serviceWorker as ServiceWorkerContainer | undefined)?.controller) void warmUp();

/** Also matches the browser's own error, because a plain build (`--plain`) doesn't wrap `import()`. */
const isLoadError = (error: unknown) =>
  error instanceof ScriptLoadError || /imported module|module script/.test(String(error));

failFast(() => import('@shell/bootstrap')).then(
  ({ bootstrap }) => bootstrap(),
  (error: unknown) => (isLoadError(error) ? reloadWhenAvailable(error) : reportError(error)),
);
void ensureStyles();
