import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ActionPopoverComponent } from './action-popover.component';

describe('pv-action-popover', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['ACTION_POPOVER_PHONE_TOAST', () => Promise.resolve()],
    ['TOAST_WARN_MESSAGE_DEFAULT', () => Promise.reject(new Error('Not allowed'))],
  ])('shows the toast %s after a tap on the copy button', async (toast, write) => {
    const { toasts } = setUpStore(
      { provide: OverlayRef, useValue: { close: vi.fn() } },
      { provide: UrlUtilityService, useValue: {} },
    );
    const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(write);
    const { find } = await render(ActionPopoverComponent, { actionType: 'phone', actionContent: '+44 20 7946 0001' });

    find('[aria-label=ACTION_POPOVER_COPY_HINT]').click();
    await expect.poll(toasts).toEqual([toast]);
    expect(writeText).toHaveBeenCalledWith('+44 20 7946 0001');
  });
});
