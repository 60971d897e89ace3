// The app comes as two scripts that travel side by side: this one with the framework, and the app's own part. Each is
// set up as soon as it is there.
import { ensureStyles } from '@core/device/scripts/ensure-styles';
import { failFast, importScript, ScriptLoadError } from '@core/device/scripts/import-script';
import { stopStartWatchdog, reloadWhenAvailable } from '@core/device/scripts/reload-when-available';
import { warmUp } from './warm-up';

Object.assign(globalThis, { pvImport: importScript });
stopStartWatchdog();

// The warm-up fills the wait for the other script. If a service worker has both on the device, there is no wait.
if (!(navigator.serviceWorker as ServiceWorkerContainer | undefined)?.controller) void warmUp();

/** In a plain build, nothing stands around an `import()`, and the browser's own error says what was lost. */
const isLost = (error: unknown) =>
  error instanceof ScriptLoadError || /imported module|module script/.test(String(error));

failFast(() => import('@shell/bootstrap')).then(
  ({ bootstrap }) => bootstrap(),
  (error: unknown) => (isLost(error) ? reloadWhenAvailable(error) : reportError(error)),
);
void ensureStyles();
