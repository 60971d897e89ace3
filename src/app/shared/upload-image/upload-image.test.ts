import { TestBed } from '@angular/core/testing';
import { MediaMenuService } from '@core/data/upload/media-menu.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { setUpStore } from '@testing/store-test-bed';
import { EMPTY, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UploadImageComponent } from './upload-image.component';

const photo = (bytes: number) => Promise.resolve(new File([new Uint8Array(bytes)], 'photo.jpeg'));

const REJECTED = { sent: 0, errors: 1, dialogs: [{ maxSize: '5MB' }] };

it.each([
  ['a photo at the limit is sent', 5, () => photo(5_242_880), { sent: 1, errors: 0, dialogs: [] }],
  ['a photo one byte above the limit is rejected', 5, () => photo(5_242_881), REJECTED],
  [
    'a file that cannot be compressed is sent unchanged',
    undefined,
    () => photo(5_242_881),
    { sent: 1, errors: 0, dialogs: [] },
  ],
  ['closing the menu uploads nothing', 5, () => Promise.resolve(null), { sent: 0, errors: 0, dialogs: [] }],
  ['a camera error is reported', 5, () => Promise.reject(new Error('Denied')), { sent: 0, errors: 1, dialogs: [] }],
])('on a native build %s', async (_, limit, openMediaMenu, expected) => {
  const seen = { sent: 0, errors: 0, dialogs: [] as unknown[] };
  const showError = ({ translateParams }: { translateParams: unknown }) => {
    seen.dialogs.push(translateParams);
    return EMPTY;
  };
  const { requests } = setUpStore(
    { provide: NativeBridgeService, useValue: { isNative: true, platform: 'android' } },
    { provide: MediaMenuService, useValue: { openMediaMenu } },
    { provide: DialogService, useValue: { showError } },
  );
  const fixture = TestBed.createComponent(UploadImageComponent);
  fixture.componentRef.setInput('appUrl', 'demo');
  fixture.componentRef.setInput('maxFileSizeMegaBytes', limit);
  fixture.componentInstance.uploadError.subscribe(() => seen.errors++);

  const trigger = new Subject<void>();
  fixture.componentRef.setInput('trigger', trigger);
  await fixture.whenStable();
  trigger.next();

  await vi.waitFor(() => {
    seen.sent += requests('/get-upload-url/').length;
    expect(seen).toEqual(expected);
  });
});
