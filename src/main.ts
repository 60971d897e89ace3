// The app comes as two scripts that travel side by side: this one with the framework, and the app's own part. Each is
// set up as soon as it is there.
import { warmUp } from './warm-up';

// Once a service worker has both on the device, there is no time to fill.
if (!(navigator.serviceWorker as ServiceWorkerContainer | undefined)?.controller) void warmUp();

/** Hall wifi may lose it, and the splash would wait for ever. */
function start(): void {
  import('@shell/bootstrap').then(
    ({ bootstrap }) => bootstrap(),
    (error: unknown) => {
      console.warn(error);
      setTimeout(start, 2000);
    },
  );
}

start();
