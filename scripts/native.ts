// Builds the app, generates the Android and iOS projects if they are missing, and syncs both.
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
// `audio` lets videos continue in picture-in-picture.
const IOS_BACKGROUND_MODES = ['audio', 'remote-notification'];
// The oldest supported iOS version, the same as for browsers in `.browserslistrc`.
const IOS_MIN_VERSION = 17;

const ANDROID_PERMISSIONS = ['CAMERA', 'MODIFY_AUDIO_SETTINGS', 'POST_NOTIFICATIONS', 'RECORD_AUDIO'];
// The plugins' libraries may add these permissions. They are removed, because the app never uses the location.
const ANDROID_UNUSED_PERMISSIONS = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'];
// These features are declared as optional. Otherwise, the camera permission or a library could make them required, and
// the store would hide the app from devices without them.
const ANDROID_OPTIONAL_FEATURES = ['camera', 'camera.autofocus'];
// The barcode scanner and the in-app browser need Android 8.
const ANDROID_MIN_SDK = 26;
// All places where the app and its plugins store data.
const ANDROID_DATA = ['root', 'file', 'database', 'sharedpref', 'external'];

function edit(path: string, change: (text: string) => string): void {
  writeFileSync(path, change(readFileSync(path, 'utf8')));
}

/**
 * Inserts each line before the last `anchor`, unless the file already contains the line's name. Keeps all other lines,
 * which may have been edited.
 */
function addMissingLines(path: string, anchor: string, lines: Record<string, string>): void {
  edit(path, (text) => {
    const missing = Object.entries(lines).flatMap(([name, line]) => (text.includes(name) ? [] : `\t${line}\n`));
    const index = text.lastIndexOf(anchor);
    return text.slice(0, index) + missing.join('') + text.slice(index);
  });
}

/** Adds missing values to an array in a property list (`.plist`). */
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

// Excludes the push service's code that reads the location. Apple requires a reason for such code, even if the app
// never runs it.
process.env['ONESIGNAL_DISABLE_LOCATION'] = 'true';

await runStep('Production build', 'tsx', 'scripts/build.ts');

for (const platform of ['android', 'ios']) {
  if (!existsSync(platform)) await runStep(`New ${platform} project`, 'cap', 'add', platform);
}

const manifest = 'android/app/src/main/AndroidManifest.xml';
edit(manifest, (text) =>
  text
    .replace(/<manifest(?![^>]*xmlns:tools)/, '$& xmlns:tools="http://schemas.android.com/tools"')
    // Disables backups. Otherwise, a new installation could restore credentials from before a logout.
    .replace('android:allowBackup="true"', 'android:allowBackup="false" tools:replace="android:allowBackup"')
    // `allowBackup` doesn't prevent a transfer to a new phone, so these rules exclude all data.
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
addMissingLines(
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
// Lets the system's share dialog read downloaded files, which are saved among the app's own files.
addMissingLines('android/app/src/main/res/xml/file_paths.xml', '</paths>', {
  'files-path': '<files-path name="files" path="." />',
});
edit('android/variables.gradle', (text) =>
  text.replace(/(?<=minSdkVersion = )\d+/, (version) => String(Math.max(Number(version), ANDROID_MIN_SDK))),
);

const info = 'ios/App/App/Info.plist';
// If the app doesn't list its languages, the system's own dialogs are in English.
const languages = Intl.getCanonicalLocales([...readTranslations().keys()].map((code) => code.replace('_', '-')));
addMissingLines(info, '</dict>', {
  ...Object.fromEntries(
    Object.entries(IOS_PERMISSION_TEXTS).map(([key, text]) => [key, `<key>${key}</key><string>${text}</string>`]),
  ),
  CFBundleLocalizations: '<key>CFBundleLocalizations</key><array></array>',
  // Declares that the app uses no encryption except HTTPS, which is exempt. Otherwise, the store would ask about
  // encryption for each version.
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
