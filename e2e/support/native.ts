import { readFileSync } from 'node:fs';
import type { BrowserContext, Page } from '@playwright/test';
import type { Sandbox } from '@sandbox/server';
import { test as base } from './journey';
import { readPluginHeaders, type NativePlatform, type PluginHeader } from './native-plugins';

export { expect } from './journey';

/** The arguments of a call to a plugin. */
type Options = Record<string, unknown>;
/** Responds to a call to a plugin: returns the result, or calls `throwPluginError`. */
type PluginHandler = (options: Options) => unknown;

interface Call {
  pluginId: string;
  methodName?: string;
  callbackId: string;
  options: Options;
}

interface Listener {
  page: Page;
  /** The plugin and its event, such as "App.backButton". */
  name: string;
  callbackId: string;
}

/** The page's `window` in the native shell. */
interface ShellWindow {
  Capacitor: {
    DEBUG: boolean;
    isLoggingEnabled: boolean;
    Plugins: Record<string, Record<string, unknown>>;
    PluginHeaders: PluginHeader[];
    addListener(plugin: string, event: string, listener: unknown): unknown;
    nativePromise(plugin: string, method: string, options: unknown): Promise<unknown>;
    fromNative(response: object): void;
    triggerEvent(name: string, target: string): void;
  };
  androidBridge?: object;
  webkit?: object;
  callDevice(call: Call): void;
}

/** The origin from which the native shell serves the app. */
const ORIGIN = 'https://localhost';
const FILES_PATH = '/_capacitor_file_/';
const BRIDGE = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js';

const USER_AGENTS = {
  android:
    'Mozilla/5.0 (Linux; Android 14; Pixel 7; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/142.0.0.0 Mobile Safari/537.36',
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
};

const DEFAULT_HANDLERS: Record<string, PluginHandler> = {
  'App.getInfo': () => ({ name: 'Horizon', id: 'com.pelvaro.demo', build: '1', version: '1.0.0' }),
  'AppTrackingTransparency.getStatus': () => ({ status: 'denied' }),
  'Badge.checkPermissions': () => ({ display: 'granted' }),
  'Badge.isSupported': () => ({ isSupported: true }),
  'Device.getId': () => ({ identifier: 'device' }),
  'OneSignalCapacitor.getPushSubscriptionId': () => ({ id: 'subscription' }),
  'OneSignalCapacitor.requestPermission': () => ({ permission: true }),
  'TextZoom.getPreferred': () => ({ value: 1 }),
};

/** Returns handlers for the phone's own storage, which survives when the web view's storage is deleted. */
function createPreferenceHandlers(): Record<string, PluginHandler> {
  const preferences = new Map<unknown, unknown>();
  return {
    'Preferences.get': ({ key }) => ({ value: preferences.get(key) ?? null }),
    'Preferences.remove': ({ key }) => void preferences.delete(key),
    'Preferences.set': ({ key, value }) => void preferences.set(key, value),
  };
}

function createFileHandlers(): Record<string, PluginHandler> {
  const fileNames = new Set<unknown>();
  return {
    'Filesystem.deleteFile': ({ path }) => void fileNames.delete(path),
    'Filesystem.readdir': () => ({ files: [...fileNames].map((name) => ({ name })) }),
    'Filesystem.writeFile': ({ path }) => {
      fileNames.add(path);
      return { uri: `file:///files/${path as string}` };
    },
  };
}

/** Runs in the page before Capacitor's bridge: adds the objects that Android or iOS provides to the bridge. */
function provideDevice(platform: NativePlatform): void {
  const page = window as unknown as ShellWindow;
  const send = (call: Call) => page.callDevice(JSON.parse(JSON.stringify(call)) as Call);
  page.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} } as unknown as ShellWindow['Capacitor'];
  if (platform === 'android') page.androidBridge = { postMessage: (text: string) => send(JSON.parse(text) as Call) };
  else page.webkit = { messageHandlers: { bridge: { postMessage: send } } };
}

/** Runs in the page after the bridge: adds the plugins, and makes new windows open in the phone's browser. */
function providePlugins({ platform, plugins }: { platform: NativePlatform; plugins: PluginHeader[] }): void {
  const page = window as unknown as ShellWindow;
  const { Capacitor } = page;
  Capacitor.PluginHeaders = plugins;
  for (const { name, methods } of plugins) {
    const calls = methods.map(({ name: method }): [string, unknown] => [
      method,
      (options: unknown) => Capacitor.nativePromise(name, method, options),
    ]);
    Capacitor.Plugins[name] = {
      ...Object.fromEntries(calls),
      addListener: (event: string, listener: unknown) => Capacitor.addListener(name, event, listener),
    };
  }
  // A web view has only one window. The shell opens the URLs of new windows in the phone's browser.
  window.open = (url = 'about:blank', _target, features = '') => {
    const { href } = new URL(url, document.baseURI);
    page.callDevice({ pluginId: 'System', methodName: 'open', callbackId: '', options: { href } });
    return platform === 'ios' || features.includes('noopener') ? null : window;
  };
}

/** Makes a call to a plugin fail: `phone.pluginHandlers['Share.share'] = () => throwPluginError('Share canceled')`. */
export function throwPluginError(message: string, code?: string): never {
  throw Object.assign(new Error(message), { code });
}

/** Simulates the phone that runs the app: implements the native plugins, and records calls to them. */
class Phone {
  /** The plugins' methods, by names such as "Camera.takePhoto". Calls to other methods succeed without a result. */
  readonly pluginHandlers = { ...DEFAULT_HANDLERS, ...createFileHandlers(), ...createPreferenceHandlers() };
  /** Each call to a plugin, in order. */
  readonly calls: { name: string; options: Options }[] = [];
  /** The URLs that were opened outside the app, in the phone's browser or mail application. */
  readonly openedUrls: string[] = [];
  private readonly files = new Map<string, { body: Buffer; contentType: string }>();
  private listeners: Listener[] = [];
  /** Events that no listener has received yet, such as a tap on a notification that starts the app. */
  private readonly pendingEvents: { name: string; data: object }[] = [];

  constructor(
    private readonly platform: NativePlatform,
    private readonly context: BrowserContext,
  ) {}

  /** Returns the arguments of each call to a plugin's method. */
  callsTo(name: string): Options[] {
    return this.calls.filter((call) => call.name === name).map(({ options }) => options);
  }

  /** Adds a file to the phone, and returns the `webPath` at which the page can read it. */
  addFile(name: string, body: Buffer, contentType: string): string {
    this.files.set(name, { body, contentType });
    return `${ORIGIN}${FILES_PATH}${name}`;
  }

  /** Fires a plugin's event: `fire('App.appUrlOpen', { url })`. */
  async fire(name: string, data: object): Promise<void> {
    const listeners = this.listeners.filter((listener) => listener.name === name);
    if (listeners.length === 0) this.pendingEvents.push({ name, data });
    for (const listener of listeners) await this.send(listener, { success: true, save: true, data });
  }

  /** Presses Android's Back button. Unless the page listens to the button, the shell goes back in the history. */
  async pressBack(page: Page): Promise<void> {
    if (this.listeners.some((listener) => listener.page === page && listener.name === 'App.backButton'))
      await page.evaluate(() => (window as unknown as ShellWindow).Capacitor.triggerEvent('backbutton', 'document'));
    else await page.evaluate(() => history.back());
  }

  /** Ends the app's process, as phones do with apps in the background, and opens the app again. */
  async restartApp(page: Page): Promise<Page> {
    await page.close();
    const next = await this.context.newPage();
    await next.goto('/');
    return next;
  }

  async start({ origin }: Sandbox): Promise<void> {
    await this.context.exposeBinding('callDevice', ({ page }, call: Call) => this.handleCall(page, call));
    const platform = JSON.stringify(this.platform);
    const plugins = JSON.stringify({ platform: this.platform, plugins: readPluginHeaders(this.platform) });
    await this.context.addInitScript(`if (window.top === window) {
      (${provideDevice.toString()})(${platform});
      ${readFileSync(BRIDGE, 'utf8')}
      (${providePlugins.toString()})(${plugins});
    }`);

    await this.context.route(`${ORIGIN}/**`, async (route) => {
      const { pathname, search } = new URL(route.request().url());
      const file = this.files.get(pathname.slice(FILES_PATH.length));
      if (file) return route.fulfill(file);
      const response = await route.fetch({ url: origin + pathname + search });
      // On an iPhone, the shell doesn't know the content type of `.mjs` files.
      const isUnknown = this.platform === 'ios' && pathname.endsWith('.mjs');
      return route.fulfill({ response, ...(isUnknown && { contentType: 'application/octet-stream' }) });
    });
    // The web view shows only the app. Any other page opens in the phone's browser.
    await this.context.route(
      (url) => url.origin !== ORIGIN,
      (route, request) => {
        if (!request.isNavigationRequest() || request.frame().parentFrame()) return route.fallback();
        this.openedUrls.push(request.url());
        return route.fulfill({ status: 204 });
      },
    );
  }

  private async handleCall(page: Page, { pluginId, methodName, callbackId, options }: Call): Promise<void> {
    if (pluginId === 'Console' || !methodName) return;
    if (pluginId === 'System') {
      this.openedUrls.push(options['href'] as string);
      return;
    }
    if (methodName === 'addListener') {
      await this.listen({ page, name: `${pluginId}.${options['eventName'] as string}`, callbackId });
      return;
    }
    if (methodName === 'removeListener') {
      this.listeners = this.listeners.filter((listener) => listener.callbackId !== options['callbackId']);
      return;
    }
    const name = `${pluginId}.${methodName}`;
    this.calls.push({ name, options });
    try {
      const data = (await this.pluginHandlers[name]?.(options)) ?? {};
      await this.send({ page, name, callbackId }, { success: true, data });
    } catch (error) {
      const { message, code } = error as Error & { code?: string };
      await this.send({ page, name, callbackId }, { success: false, error: { message, code } });
    }
  }

  private async listen(listener: Listener): Promise<void> {
    this.listeners.push(listener);
    for (const event of this.pendingEvents.filter(({ name }) => name === listener.name)) {
      this.pendingEvents.splice(this.pendingEvents.indexOf(event), 1);
      await this.send(listener, { success: true, save: true, data: event.data });
    }
  }

  private async send({ page, name, callbackId }: Listener, result: object): Promise<void> {
    const [pluginId, methodName] = name.split('.');
    const response = { callbackId, pluginId, methodName, ...result };
    await page
      .evaluate((message) => (window as unknown as ShellWindow).Capacitor.fromNative(message), response)
      // The page may be closed by now.
      .catch(() => undefined);
  }
}

interface NativeFixtures {
  platform: NativePlatform;
  phone: Phone;
}

/** For tests in the native app. Capacitor's own bridge runs in the page, and `phone` simulates the device. */
export const test = base.extend<NativeFixtures>({
  platform: ['android', { option: true }],
  baseURL: ({ sandbox: _ }, use) => use(ORIGIN),
  // To the browser, the shell is a public website, which needs a permission to send requests to this machine.
  permissions: async ({ browserName }, use, testInfo) => {
    testInfo.skip(browserName === 'webkit', 'WebKit never lets a secure page send requests to this machine.');
    await use(['local-network-access']);
  },
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  userAgent: ({ platform }, use) => use(USER_AGENTS[platform]),

  phone: async ({ platform, context, sandbox }, use) => {
    const phone = new Phone(platform, context);
    await phone.start(sandbox);
    await use(phone);
    // Ignore errors of requests that are still pending when the test ends.
    await context.unrouteAll({ behavior: 'ignoreErrors' });
  },
  // The phone must be ready before its first page opens.
  page: ({ phone: _, page }, use) => use(page),
});
