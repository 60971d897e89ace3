// Builds the app, generates the Android and iOS projects where they are missing, and syncs both.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import settings from '../src/assets/data/appConfig.json';
import { runStep } from './lib/commands';
import { readTranslations } from './lib/translations';

const IOS_PERMISSION_TEXTS = {
  NSCameraUsageDescription: 'The camera takes your photos and videos, and scans badges and business cards.',
  NSMicrophoneUsageDescription: 'The microphone is used in video calls and in the videos that you record.',
  NSPhotoLibraryAddUsageDescription: 'Photos that you take can be saved to your library.',
  NSPhotoLibraryUsageDescription: 'Choose photos and videos for your profile, your posts and your notes.',
  NSUserTrackingUsageDescription: 'This lets the organiser see how the app is used, to improve the event.',
};
// Videos go on in a window of their own.
const IOS_BACKGROUND_MODES = ['audio', 'remote-notification'];
// As for the web, in `.browserslistrc`.
const IOS_MIN_VERSION = 17;

const ANDROID_PERMISSIONS = ['CAMERA', 'MODIFY_AUDIO_SETTINGS', 'POST_NOTIFICATIONS', 'RECORD_AUDIO'];
// The app never asks where its user is, whatever its plugins' libraries bring along.
const ANDROID_UNUSED_PERMISSIONS = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'];
// The permission for the camera makes the store ask for both, and so may a library.
const ANDROID_OPTIONAL_FEATURES = ['camera', 'camera.autofocus'];
// The barcode scanner and the in-app browser need Android 8.
const ANDROID_MIN_SDK = 26;
// Wherever the app and its plugins keep anything.
const ANDROID_DATA = ['root', 'file', 'database', 'sharedpref', 'external'];

function edit(path: string, change: (text: string) => string): void {
  writeFileSync(path, change(readFileSync(path, 'utf8')));
}

/** Puts each line whose name the file lacks before the last `anchor`, so that edits made by hand stay. */
function addMissing(path: string, anchor: string, lines: Record<string, string>): void {
  edit(path, (text) => {
    const missing = Object.entries(lines).flatMap(([name, line]) => (text.includes(name) ? [] : `\t${line}\n`));
    const at = text.lastIndexOf(anchor);
    return text.slice(0, at) + missing.join('') + text.slice(at);
  });
}

/** The same for the entries of a list in a property list. */
function addToArray(path: string, key: string, values: readonly string[]): void {
  edit(path, (text) =>
    text.replace(
      new RegExp(`(<key>${key}</key>\\s*<array>)(.*?)(?=</array>)`, 's'),
      (_, start: string, listed: string) => {
        const entries = values.map((value) => `<string>${value}</string>`);
        return start + listed + entries.filter((entry) => !listed.includes(entry)).join('');
      },
    ),
  );
}

// Apple asks for a reason in every app that holds the push service's code for locations, whether it is used or not.
process.env['ONESIGNAL_DISABLE_LOCATION'] = 'true';

await runStep('Production build', 'tsx', 'scripts/build.ts');

for (const platform of ['android', 'ios']) {
  if (!existsSync(platform)) await runStep(`New ${platform} project`, 'cap', 'add', platform);
}

const manifest = 'android/app/src/main/AndroidManifest.xml';
edit(manifest, (text) =>
  text
    .replace(/<manifest(?![^>]*xmlns:tools)/, '$& xmlns:tools="http://schemas.android.com/tools"')
    // A new installation would begin with a login that may have ended since the backup.
    .replace('android:allowBackup="true"', 'android:allowBackup="false" tools:replace="android:allowBackup"')
    // That does not stop a new phone from copying the old one.
    .replace(/<application(?![^>]*dataExtractionRules)/, '$& android:dataExtractionRules="@xml/data_extraction_rules"'),
);
const transferRules = 'android/app/src/main/res/xml/data_extraction_rules.xml';
if (!existsSync(transferRules)) {
  const exclusions = ANDROID_DATA.map((domain) => `<exclude domain="${domain}" path="." />`).join('');
  writeFileSync(
    transferRules,
    `<data-extraction-rules><device-transfer>${exclusions}</device-transfer></data-extraction-rules>\n`,
  );
}
const line = (element: string, name: string, more = ''): [string, string] => [
  `"${name}"`,
  `<${element} android:name="${name}"${more} />`,
];
addMissing(
  manifest,
  '</manifest>',
  Object.fromEntries([
    ...ANDROID_PERMISSIONS.map((name) => line('uses-permission', `android.permission.${name}`)),
    ...ANDROID_UNUSED_PERMISSIONS.map((name) =>
      line('uses-permission', `android.permission.${name}`, ' tools:node="remove"'),
    ),
    ...ANDROID_OPTIONAL_FEATURES.map((name) =>
      line('uses-feature', `android.hardware.${name}`, ' android:required="false" tools:node="replace"'),
    ),
  ]),
);
// Downloads are saved among the app's own files, which the share sheet may not read otherwise.
addMissing('android/app/src/main/res/xml/file_paths.xml', '</paths>', {
  'files-path': '<files-path name="files" path="." />',
});
edit('android/variables.gradle', (text) =>
  text.replace(/(?<=minSdkVersion = )\d+/, (version) => String(Math.max(Number(version), ANDROID_MIN_SDK))),
);

const info = 'ios/App/App/Info.plist';
// Without its languages, the system's own dialogs are in English.
const languages = Intl.getCanonicalLocales([...readTranslations().keys()].map((code) => code.replace('_', '-')));
addMissing(info, '</dict>', {
  ...Object.fromEntries(
    Object.entries(IOS_PERMISSION_TEXTS).map(([key, text]) => [key, `<key>${key}</key><string>${text}</string>`]),
  ),
  CFBundleLocalizations: '<key>CFBundleLocalizations</key><array></array>',
  // The store asks about each version otherwise. HTTPS does not count.
  ITSAppUsesNonExemptEncryption: '<key>ITSAppUsesNonExemptEncryption</key><false/>',
  UIBackgroundModes: '<key>UIBackgroundModes</key><array></array>',
});
addToArray(info, 'CFBundleLocalizations', languages);
addToArray(info, 'UIBackgroundModes', IOS_BACKGROUND_MODES);
edit('ios/App/App.xcodeproj/project.pbxproj', (text) =>
  text.replace(/(?<=IPHONEOS_DEPLOYMENT_TARGET = )[\d.]+/g, (version) =>
    Math.max(Number(version), IOS_MIN_VERSION).toFixed(1),
  ),
);

await runStep('Sync', 'cap', 'sync');

if (settings.API_URL.includes('.example/')) {
  console.warn(
    `This app finds no server, and will only say "Please check your connection". Name yours in src/assets/data/appConfig.json.`,
  );
}
