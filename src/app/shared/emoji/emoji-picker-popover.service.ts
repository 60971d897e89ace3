import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import type { Observable } from 'rxjs';

@Service()
export class EmojiPickerPopoverService {
  private readonly overlays = inject(OverlayService);

  /** Emits the selected emoji, or `undefined` if the user closes the picker without a selection. */
  openEmojiPicker(event: Event): Observable<string | undefined> {
    return this.overlays.openPopover({
      component: () => import('./emoji-picker-popover.component').then((m) => m.EmojiPickerPopoverComponent),
      label: 'AGENDA_SESSION_CHAT_TAB_EMOJI_BUTTON',
      cssClass: 'pv-popover-fit',
      side: 'top',
      alignment: 'center',
      showBackdrop: false,
      event,
    });
  }
}
