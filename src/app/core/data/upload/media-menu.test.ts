import { TestBed } from '@angular/core/testing';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { provideIonicAngular } from '@ionic/angular/provide';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { MediaMenuService } from './media-menu.service';

const Camera = {
  takePhoto: () => ({ webPath: 'data:,taken' }),
  chooseFromGallery: () => ({ results: [{ webPath: 'data:,chosen' }] }),
};

it.each([
  ['MEDIA_MENU_CAMERA', 'taken'],
  ['MEDIA_MENU_GALLERY', 'chosen'],
  ['MEDIA_MENU_CANCEL', undefined],
])('the button %s resolves to the photo "%s"', async (name, content) => {
  setUpStore(provideIonicAngular({ mode: 'md', animated: false }), {
    provide: NativeBridgeService,
    useValue: { camera: { Camera } },
  });

  const photo = TestBed.inject(MediaMenuService).openMediaMenu({});
  await page.getByRole('button', { name }).click();

  expect(await (await photo)?.text()).toBe(content);
  await expect.poll(() => document.querySelector('ion-action-sheet')).toBeNull();
});
