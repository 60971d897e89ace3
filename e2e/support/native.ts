import { readFileSync } from 'node:fs';
import type { BrowserContext, Page } from '@playwright/test';
import type { Sandbox } from '@sandbox/server';
import { test as base } from './journey';
import { readPluginHeaders, type NativePlatform, type PluginHeader } from './native-plugins';

export { expect } from './journey';

/** What the app hands to a plugin. */
type Options = Record<string, unknown>;
/** Returns a plugin's result, or calls `throwPluginError`. */
type PluginHandler = (options: Options) => unknown;

interface Call {
  pluginId: string;
  methodName?: string;
  callbackId: string;
  options: Options;
}

interface Listener {
  page: Page;
  /** The plugin and its event. */
  name: string;
  callbackId: string;
}

/** As the shell has it in the page. */
interface ShellWindow {
  Capacitor: {
    DEBUG: boolean;
    isLoggingEnabled: boolean;
    Plugins: Record<string, Record<string, unknown>>;
    PluginHeaders: PluginHeader[];
    addListener(plugin: string, event: string, listener: unknown): unknown;
    nativePromise(plugin: string, method: string, options: unknown): Promise<unknown>;
    fromNative(answer: object): void;
    triggerEvent(name: string, target: string): void;
  };
  androidBridge?: object;
  webkit?: object;
  callDevice(call: Call): void;
}

/** Where the shell serves the app. */
const ORIGIN = 'https://localhost';
const FILES = '/_capacitor_file_/';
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

/** The system's own store outlives what a web view keeps. */
function keepPreferences(): Record<string, PluginHandler> {
  const kept = new Map<unknown, unknown>();
  return {
    'Preferences.get': ({ key }) => ({ value: kept.get(key) ?? null }),
    'Preferences.remove': ({ key }) => void kept.delete(key),
    'Preferences.set': ({ key, value }) => void kept.set(key, value),
  };
}

function keepFiles(): Record<string, PluginHandler> {
  const kept = new Set<unknown>();
  return {
    'Filesystem.deleteFile': ({ path }) => void kept.delete(path),
    'Filesystem.readdir': () => ({ files: [...kept].map((name) => ({ name })) }),
    'Filesystem.writeFile': ({ path }) => {
      kept.add(path);
      return { uri: `file:///files/${path as string}` };
    },
  };
}

/** Runs in the page, ahead of Capacitor's bridge: what the system puts there. */
function provideDevice(platform: NativePlatform): void {
  const page = window as unknown as ShellWindow;
  const send = (call: Call) => page.callDevice(JSON.parse(JSON.stringify(call)) as Call);
  page.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} } as unknown as ShellWindow['Capacitor'];
  if (platform === 'android') page.androidBridge = { postMessage: (text: string) => send(JSON.parse(text) as Call) };
  else page.webkit = { messageHandlers: { bridge: { postMessage: send } } };
}

/** Runs in the page, after the bridge. */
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
  // A web view has one window. The shell hands the address of any other to the system.
  window.open = (url = 'about:blank', _target, features = '') => {
    const { href } = new URL(url, document.baseURI);
    page.callDevice({ pluginId: 'System', methodName: 'open', callbackId: '', options: { href } });
    return platform === 'ios' || features.includes('noopener') ? null : window;
  };
}

/** Fails a plugin's call: `phone.pluginHandlers['Share.share'] = () => throwPluginError('Share canceled')`. */
export function throwPluginError(message: string, code?: string): never {
  throw Object.assign(new Error(message), { code });
}

/** The phone around the app: it answers for its plugins, and remembers what it was asked. */
class Phone {
  /** What plugins say, by names such as "Camera.takePhoto". All others succeed and say nothing. */
  readonly pluginHandlers = { ...DEFAULT_HANDLERS, ...keepFiles(), ...keepPreferences() };
  /** Each call to a plugin, in order. */
  readonly calls: { name: string; options: Options }[] = [];
  /** The addresses that went to the system: its browser, or its mail application. */
  readonly openedUrls: string[] = [];
  /** What is on the phone, by name. */
  private readonly files = new Map<string, { body: Buffer; contentType: string }>();
  private listeners: Listener[] = [];
  /** A tapped notification or link may start the app, and waits until it listens. */
  private readonly waiting: { name: string; data: object }[] = [];

  constructor(
    private readonly platform: NativePlatform,
    private readonly context: BrowserContext,
  ) {}

  /** What a plugin's method was called with, each time. */
  callsTo(name: string): Options[] {
    return this.calls.filter((call) => call.name === name).map(({ options }) => options);
  }

  /** Puts a file on the phone, and gives the `webPath` under which the page may read it. */
  addFile(name: string, body: Buffer, contentType: string): string {
    this.files.set(name, { body, contentType });
    return `${ORIGIN}${FILES}${name}`;
  }

  /** Something happens on the phone: `fire('App.appUrlOpen', { url })`. */
  async fire(name: string, data: object): Promise<void> {
    const told = this.listeners.filter((listener) => listener.name === name);
    if (told.length === 0) this.waiting.push({ name, data });
    for (const listener of told) await this.tell(listener, { success: true, save: true, data });
  }

  /** Android's Back. The shell goes back by itself, unless the page listens. */
  async pressBack(page: Page): Promise<void> {
    if (this.listeners.some((listener) => listener.page === page && listener.name === 'App.backButton'))
      await page.evaluate(() => (window as unknown as ShellWindow).Capacitor.triggerEvent('backbutton', 'document'));
    else await page.evaluate(() => history.back());
  }

  /** The system ends the app in the background, and the user opens it again. What only the process held is gone. */
  async restartApp(page: Page): Promise<Page> {
    await page.close();
    const next = await this.context.newPage();
    await next.goto('/');
    return next;
  }

  async start({ origin }: Sandbox): Promise<void> {
    await this.context.exposeBinding('callDevice', ({ page }, call: Call) => this.answer(page, call));
    const platform = JSON.stringify(this.platform);
    const plugins = JSON.stringify({ platform: this.platform, plugins: readPluginHeaders(this.platform) });
    await this.context.addInitScript(`if (window.top === window) {
      (${provideDevice.toString()})(${platform});
      ${readFileSync(BRIDGE, 'utf8')}
      (${providePlugins.toString()})(${plugins});
    }`);

    await this.context.route(`${ORIGIN}/**`, async (route) => {
      const { pathname, search } = new URL(route.request().url());
      const file = this.files.get(pathname.slice(FILES.length));
      if (file) return route.fulfill(file);
      const response = await route.fetch({ url: origin + pathname + search });
      // The shell of an iPhone knows no such type.
      const isUnknown = this.platform === 'ios' && pathname.endsWith('.mjs');
      return route.fulfill({ response, ...(isUnknown && { contentType: 'application/octet-stream' }) });
    });
    // The web view shows the app alone. Any other page opens in the system's browser.
    await this.context.route(
      (url) => url.origin !== ORIGIN,
      (route, request) => {
        if (!request.isNavigationRequest() || request.frame().parentFrame()) return route.fallback();
        this.openedUrls.push(request.url());
        return route.fulfill({ status: 204 });
      },
    );
  }

  private async answer(page: Page, { pluginId, methodName, callbackId, options }: Call): Promise<void> {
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
      await this.tell({ page, name, callbackId }, { success: true, data });
    } catch (error) {
      const { message, code } = error as Error & { code?: string };
      await this.tell({ page, name, callbackId }, { success: false, error: { message, code } });
    }
  }

  private async listen(listener: Listener): Promise<void> {
    this.listeners.push(listener);
    for (const event of this.waiting.filter(({ name }) => name === listener.name)) {
      this.waiting.splice(this.waiting.indexOf(event), 1);
      await this.tell(listener, { success: true, save: true, data: event.data });
    }
  }

  private async tell({ page, name, callbackId }: Listener, answer: object): Promise<void> {
    const [pluginId, methodName] = name.split('.');
    const told = { callbackId, pluginId, methodName, ...answer };
    await page
      .evaluate((message) => (window as unknown as ShellWindow).Capacitor.fromNative(message), told)
      // Whoever has asked may be gone by now, with the page.
      .catch(() => undefined);
  }
}

interface NativeFixtures {
  platform: NativePlatform;
  phone: Phone;
}

/** Journeys in the app from the store: Capacitor's own bridge runs in the page, and `phone` answers for the device. */
export const test = base.extend<NativeFixtures>({
  platform: ['android', { option: true }],
  baseURL: ({ sandbox: _ }, use) => use(ORIGIN),
  // The browser takes the shell for a site of the internet, which may not ask this machine.
  permissions: async ({ browserName }, use, testInfo) => {
    testInfo.skip(browserName === 'webkit', 'WebKit never lets a secure page ask this machine.');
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
    // What is still on its way ends with the journey.
    await context.unrouteAll({ behavior: 'ignoreErrors' });
  },
  // The phone is there before its first page.
  page: ({ phone: _, page }, use) => use(page),
});
