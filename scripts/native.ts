// Builds the app, generates the Android and iOS projects where they are missing, and syncs both.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { step } from './lib/commands';

const IOS_PERMISSION_TEXTS = {
  NSCameraUsageDescription: 'The camera takes your photos and videos, and scans badges and business cards.',
  NSMicrophoneUsageDescription: 'The microphone is used in video calls and in the videos that you record.',
  NSPhotoLibraryAddUsageDescription: 'Photos that you take can be saved to your library.',
  NSPhotoLibraryUsageDescription: 'Choose photos and videos for your profile, your posts and your notes.',
  NSUserTrackingUsageDescription: 'This lets the organiser see how the app is used, to improve the event.',
};
const ANDROID_PERMISSIONS = ['CAMERA', 'MODIFY_AUDIO_SETTINGS', 'POST_NOTIFICATIONS', 'RECORD_AUDIO'];
// The barcode scanner and the in-app browser need Android 8.
const ANDROID_MIN_SDK = 26;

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

// Apple asks for a reason in every app that holds the push service's code for locations, whether it is used or not.
process.env['ONESIGNAL_DISABLE_LOCATION'] = 'true';

await step('Production build', 'tsx', 'scripts/build.ts');

for (const platform of ['android', 'ios']) {
  if (!existsSync(platform)) await step(`New ${platform} project`, 'cap', 'add', platform);
}

addMissing(
  'android/app/src/main/AndroidManifest.xml',
  '</manifest>',
  Object.fromEntries(
    ANDROID_PERMISSIONS.map((name) => [name, `<uses-permission android:name="android.permission.${name}" />`]),
  ),
);
// Downloads are saved among the app's own files, which the share sheet may not read otherwise.
addMissing('android/app/src/main/res/xml/file_paths.xml', '</paths>', {
  'files-path': '<files-path name="files" path="." />',
});
edit('android/variables.gradle', (text) =>
  text.replace(/(?<=minSdkVersion = )\d+/, (version) => String(Math.max(Number(version), ANDROID_MIN_SDK))),
);
addMissing('ios/App/App/Info.plist', '</dict>', {
  ...Object.fromEntries(
    Object.entries(IOS_PERMISSION_TEXTS).map(([key, text]) => [key, `<key>${key}</key><string>${text}</string>`]),
  ),
  UIBackgroundModes: '<key>UIBackgroundModes</key><array><string>remote-notification</string></array>',
});

await step('Sync', 'cap', 'sync');
