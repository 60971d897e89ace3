import { TestBed } from '@angular/core/testing';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, test, vi } from 'vitest';
import { EmojiPickerPopoverComponent } from './emoji-picker-popover.component';

test('the emoji picker hides two of its nine categories', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService(), { provide: OverlayRef, useValue: {} }] });
  const popover = TestBed.createComponent(EmojiPickerPopoverComponent).nativeElement as HTMLElement;
  document.body.append(popover);
  const parts = popover.querySelector('emoji-picker')?.shadowRoot;

  await vi.waitFor(() => expect(parts?.querySelectorAll('.nav > .nav-button')).toHaveLength(9));
  expect([...(parts?.querySelectorAll('.nav-button') ?? [])].filter((button) => button.checkVisibility())).toHaveLength(
    7,
  );
  expect(parts?.querySelector('.indicator')).not.toBeNull();
  popover.remove();
});
