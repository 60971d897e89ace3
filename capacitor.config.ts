import type { CapacitorConfig } from '@capacitor/cli';

export default {
  // The second part names the provider, and the third the event. With "container", the app asks the user for an event
  // code.
  appId: process.env['APP_ID'] ?? 'example.pelvaro.container',
  appName: process.env['APP_NAME'] ?? 'Pelvaro',
  webDir: 'dist/app/browser',
  ios: { handleApplicationNotifications: false },
  // The app hides the native splash screen itself, once the event has started.
  plugins: { SplashScreen: { launchAutoHide: false } },
} satisfies CapacitorConfig;
