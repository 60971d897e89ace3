import { TestBed } from '@angular/core/testing';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { setUpStore } from '@testing/store-test-bed';
import { firstValueFrom, lastValueFrom, toArray } from 'rxjs';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { MediaService } from './media.service';
import { UploadService } from './upload.service';

afterEach(() => void vi.restoreAllMocks());

describe('an image', () => {
  it.each([
    ['my photo.png', /^[\da-f-]{36}-my%20photo\.png$/],
    ['', /^[\da-f-]{36}-demo-\d{13}\.png$/],
  ])('named "%s" is uploaded after the form fields, and then registered', async (name, keyPattern) => {
    const { respond, request } = setUpStore();
    const url = firstValueFrom(
      TestBed.inject(UploadService).image('demo', new File(['a'], name, { type: 'image/png' })),
    );

    const prepared = request('/get-upload-url/');
    const { filename } = prepared.request.body as { filename: string };
    expect(filename).toMatch(keyPattern);
    prepared.flush({ url: 'https://files.example/', fields: { policy: 'p', key: 'k' } });

    const stored = request('https://files.example/');
    expect([...(stored.request.body as FormData).keys()]).toEqual(['policy', 'key', 'file']);
    stored.flush('<PostResponse/>');

    respond('/images/from-temp-url/', { app_image: { image_url: 'https://media.example/1.png' } });
    expect(await url).toBe('https://media.example/1.png');
  });
});

describe('a video', () => {
  /** Uploads a video with the real upload library. Each chunk gets a response with this `status`. */
  function upload(bytes: number, status: number) {
    const { respond } = setUpStore();
    const setHeader = vi.spyOn(XMLHttpRequest.prototype, 'setRequestHeader');
    vi.spyOn(XMLHttpRequest.prototype, 'status', 'get').mockReturnValue(status);
    vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (this: XMLHttpRequest) {
      setTimeout(() => this.dispatchEvent(new ProgressEvent('load')));
    });
    const file = new File([new Uint8Array(bytes)], 'talk.mp4', { type: 'video/mp4' });
    const events = lastValueFrom(TestBed.inject(UploadService).video('demo', file).pipe(toArray()));
    respond('/videos/', { id: 5, upload_url: 'https://uploads.example/5' });
    return {
      events,
      ranges: () => setHeader.mock.calls.flatMap(([name, value]) => (name === 'Content-Range' ? value : [])),
    };
  }

  it('is uploaded in chunks, and emits "start" and "success"', async () => {
    const { events, ranges } = upload(31_457_281, 200);
    expect(await events).toMatchObject([{ name: 'start' }, { name: 'success', id: 5 }]);
    expect(ranges()).toEqual(['bytes 0-31457279/31457281', 'bytes 31457280-31457280/31457281']);
  });

  it('fails with the status of a rejected chunk', async () => {
    await expect(upload(10, 500).events).rejects.toThrow('500');
  });
});

describe('MediaService', () => {
  function withPlugins(plugins: object): MediaService {
    TestBed.configureTestingModule({ providers: [{ provide: NativeBridgeService, useValue: plugins }] });
    return TestBed.inject(MediaService);
  }

  it('emits a photo from the library as a file', async () => {
    const photo = { webPath: 'data:,pixels', metadata: { format: 'png' } };
    const media = withPlugins({
      camera: { Camera: { chooseFromGallery: () => Promise.resolve({ results: [photo] }) } },
    });
    const file = await firstValueFrom(media.getNativeImage('library', {}));
    expect([file.name, file.type, await file.text()]).toEqual([
      expect.stringMatching(/^native-upload-\d+\.png$/),
      'image/png',
      'pixels',
    ]);
  });

  describe('with a file over 5 MB', () => {
    /** Returns a photo as cameras store it: rotated, with an EXIF tag for the orientation. */
    async function createPortraitPhoto(): Promise<Blob> {
      const canvas = new OffscreenCanvas(2400, 1600);
      const pixels = new ImageData(canvas.width, canvas.height);
      for (let at = 0; at < pixels.data.length; at += 2 ** 16)
        crypto.getRandomValues(pixels.data.subarray(at, at + 2 ** 16));
      canvas.getContext('2d')?.putImageData(pixels, 0, 0);
      const jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality: 1 });
      const exif = '\xff\xe1\0\x22Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0\0\0\0\0';
      const exifSegment = Uint8Array.from(exif, (character) => character.charCodeAt(0));
      return new Blob([jpeg.slice(0, 2), exifSegment, jpeg.slice(2)]);
    }

    async function read(content: Blob): Promise<File> {
      const photo = { webPath: URL.createObjectURL(content), metadata: { format: 'jpg' } };
      const media = withPlugins({ camera: { Camera: { takePhoto: () => Promise.resolve(photo) } } });
      return firstValueFrom(media.getNativeImage('camera', { width: 1200, height: 1200 }));
    }

    it('shrinks a photo and keeps it upright', async () => {
      const original = await createPortraitPhoto();
      expect(original.size).toBeGreaterThan(5 * 2 ** 20);
      const { width, height } = await createImageBitmap(await read(original));
      expect([width, height]).toEqual([800, 1200]);
    });

    it('leaves an unreadable image unchanged', async () => {
      expect((await read(new Blob([new Uint8Array(6 * 2 ** 20)]))).size).toBe(6 * 2 ** 20);
    });
  });

  it.each([
    [[{ name: 'talk.mov', mimeType: 'video/quicktime', webPath: 'data:,frames' }], ['frames']],
    [[], []],
  ])('emits the selected video, or nothing if the user selects none', async (files, contents) => {
    const media = withPlugins({ filePicker: { FilePicker: { pickVideos: () => Promise.resolve({ files }) } } });
    const picked = await lastValueFrom(media.getNativeVideoFromGallery().pipe(toArray()));
    expect(await Promise.all(picked.map((file) => file.text()))).toEqual(contents);
  });

  it('fails for a video that the device cannot read, instead of emitting an empty file', async () => {
    const files = [{ name: 'talk.mov', mimeType: 'video/quicktime', webPath: 'data:,' }];
    const media = withPlugins({ filePicker: { FilePicker: { pickVideos: () => Promise.resolve({ files }) } } });
    await expect(firstValueFrom(media.getNativeVideoFromGallery())).rejects.toThrow('no content');
  });
});
