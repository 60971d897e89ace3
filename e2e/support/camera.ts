import type { Page } from '@playwright/test';

interface FakeCamera {
  canvas: HTMLCanvasElement;
  tracks: MediaStreamTrack[];
  picture?: ImageBitmap;
  refuses?: boolean;
  isMissing?: boolean;
  /** The permission prompt stays open until this promise settles. */
  prompt?: Promise<void>;
  answerPrompt?: () => void;
}
type WithCamera = typeof window & { camera: FakeCamera };

/**
 * Replaces the page's camera with a fake camera, which films the picture passed to `showImage`. Call it before the
 * visit.
 */
export async function installFakeCamera(page: Page) {
  const isWebKit = page.context().browser()?.browserType().name() === 'webkit';
  await page.addInitScript((isWebKit) => {
    // Skip the blank document that each new window starts with, because it has no camera API in Firefox.
    if (!isSecureContext) return;
    // On Linux, WebKit never calls back for a stream's new frames. The scanner would wait for them forever.
    if (isWebKit) Reflect.deleteProperty(HTMLVideoElement.prototype, 'requestVideoFrameCallback');
    const canvas = Object.assign(document.createElement('canvas'), { width: 960, height: 720 });
    const camera: FakeCamera = ((window as WithCamera).camera = { canvas, tracks: [] });
    const film = () => {
      const context = canvas.getContext('2d');
      if (!context) return;
      context.fillStyle = '#889';
      context.fillRect(0, 0, canvas.width, canvas.height);
      if (camera.picture) context.drawImage(camera.picture, 310, 190, 340, 340);
    };
    // The label and the ids are empty, as they are until the user has allowed the camera.
    const device = { kind: 'videoinput', label: '', deviceId: '', groupId: '' } as MediaDeviceInfo;
    MediaDevices.prototype.enumerateDevices = () => Promise.resolve(camera.isMissing ? [] : [device]);
    MediaDevices.prototype.getUserMedia = async () => {
      await camera.prompt;
      if (camera.isMissing) throw new DOMException('Requested device not found', 'NotFoundError');
      if (camera.refuses) throw new DOMException('Permission denied', 'NotAllowedError');
      const stream = canvas.captureStream();
      camera.tracks.push(...stream.getTracks());
      setInterval(film, 100);
      return stream;
    };
  }, isWebKit);

  return {
    showImage: (png: Buffer) =>
      page.evaluate(
        async (bytes) => {
          (window as WithCamera).camera.picture = await createImageBitmap(new Blob([new Uint8Array(bytes)]));
        },
        [...png],
      ),
    setPermissionDenied: (refuses: boolean) =>
      page.evaluate((value) => void ((window as WithCamera).camera.refuses = value), refuses),
    setUnplugged: (isMissing: boolean) =>
      page.evaluate((value) => void ((window as WithCamera).camera.isMissing = value), isMissing),
    /** Keeps the permission prompt open until the returned function is called. */
    async holdPermissionPrompt() {
      await page.evaluate(() => {
        const { camera } = window as WithCamera;
        camera.prompt = new Promise((resolve) => (camera.answerPrompt = resolve));
      });
      return () => page.evaluate(() => (window as WithCamera).camera.answerPrompt?.());
    },
    /** Returns "live" or "ended" for each time that the camera was switched on. */
    trackStates: () => page.evaluate(() => (window as WithCamera).camera.tracks.map(({ readyState }) => readyState)),
  };
}
