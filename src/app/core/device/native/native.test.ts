import { TestBed } from '@angular/core/testing';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { WindowToken } from '../browser/window.token';
import { DeviceService } from './device.service';
import { FilesService } from './files.service';
import { NativeBridgeService } from './native-bridge.service';

const useBridge = (plugins: object) =>
  TestBed.overrideProvider(NativeBridgeService, { useValue: { isNative: true, ...plugins } });

describe('the device', () => {
  afterEach(() => localStorage.clear());

  it.each([
    ['com.acme.Summit', 'summit', 'acme'],
    ['com.acme', '', 'acme'],
    ['app', '', 'pelvaro'],
  ])('reads the event and the provider from the package id %s', async (id, event, provider) => {
    useBridge({ app: { App: { getInfo: () => ({ id }) } } });
    const device = TestBed.inject(DeviceService);
    expect([await device.getAppName(), await device.getProvider()]).toEqual([event, provider]);
  });

  it.each([
    ['(iPhone) CriOS/120 Safari/604', [true, true, false]],
    ['(iPhone) Version/17 Safari/604', [true, false, true]],
    ['(Macintosh) Chrome/120 Safari/537', [false, false, false]],
  ])('recognises the browser %s', (userAgent, expected) => {
    TestBed.overrideProvider(WindowToken, { useValue: { navigator: { userAgent } } });
    const device = TestBed.inject(DeviceService);
    expect([device.isMobile(), device.isIosChrome(), device.isIosSafari()]).toEqual(expected);
  });

  it.each([
    { platform: 'android', media: [], hasOneWindow: true },
    { platform: 'web', media: ['(display-mode: standalone)', '(pointer: coarse)'], hasOneWindow: true },
    { platform: 'web', media: ['(display-mode: standalone)'], hasOneWindow: false },
    { platform: 'web', media: ['(pointer: coarse)'], hasOneWindow: false },
    { userAgent: '(Android 16; wv) AppleWebKit/537 Chrome/140 Safari/537', hasOneWindow: true },
    { userAgent: '(Android 16) AppleWebKit/537 Chrome/140 Safari/537', hasOneWindow: false },
    { userAgent: '(iPhone) AppleWebKit/605 Mobile/15E148', hasOneWindow: true },
    { userAgent: '(iPhone) AppleWebKit/605 CriOS/140 Mobile/15E148 Safari/604', hasOneWindow: false },
    { userAgent: '(Macintosh) AppleWebKit/605', media: ['(display-mode: standalone)'], hasOneWindow: false },
  ])('detects whether the app has a single window: $platform $media $userAgent', (device) => {
    const { platform = 'web', media = [], userAgent = '', hasOneWindow } = device;
    const matchMedia = (query: string) => ({ matches: media.includes(query) });
    const useValue = { Capacitor: { getPlatform: () => platform }, matchMedia, navigator: { userAgent } };
    TestBed.overrideProvider(WindowToken, { useValue });
    expect(TestBed.inject(DeviceService).hasOneWindow()).toBe(hasOneWindow);
  });

  it('replaces a damaged device id, and keeps the new one', () => {
    localStorage.setItem('device-id', '{"id":1}');
    const device = TestBed.inject(DeviceService);
    device.setDeviceId();
    const id = device.getDeviceId();
    device.setDeviceId();
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
    expect(device.getDeviceId()).toBe(id);
  });

  it.each([
    ['text/vcard; charset=utf-8', 'vcf'],
    ['text/csv', 'csv'],
    ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'xlsx'],
  ])('names a file of the type %s with an extension that other apps know', (type, extension) => {
    const name = TestBed.inject(FilesService).getFileNameForOptions({
      file: new Blob([], { type }),
      fileName: 'contacts',
      appName: 'demo',
    });
    expect(name.split('.').at(-1)).toBe(extension);
  });

  it('shares a file in a native build, and deletes the previously shared file', async () => {
    const last = 'contact-demo-2026-06-10T09:15:00.000Z.vcard';
    const readdir = vi.fn().mockResolvedValue({ files: [{ name: last }, { name: 'settings-2026.json' }] });
    // Fails as if another export had just deleted the file.
    const deleteFile = vi.fn().mockRejectedValue(new Error('The file is gone.'));
    const writeFile = vi.fn(({ path }: { path: string }) => ({ uri: `file:///${path}` }));
    const share = vi.fn();
    useBridge({
      fileSystem: { Filesystem: { deleteFile, readdir, writeFile }, Directory: { Library: 'library' } },
      share: { Share: { share } },
    });
    const file = new Blob(['a,b'], { type: 'text/csv;charset=utf-8' });
    const download = () => TestBed.inject(FilesService).downloadFile({ file, fileName: 'meetings', appName: 'demo' });
    await download();
    expect(deleteFile.mock.calls).toEqual([[{ path: last, directory: 'library' }]]);
    expect(writeFile.mock.lastCall).toMatchObject([{ data: 'YSxi', directory: 'library' }]);
    expect(share).toHaveBeenCalledWith({ files: [expect.stringMatching(/^file:\/\/\/meetings-demo-\d{4}-.+Z\.csv$/)] });

    readdir.mockRejectedValue(new Error('The folder cannot be read.'));
    await download();
    expect(share).toHaveBeenCalledTimes(2);
  });
});
