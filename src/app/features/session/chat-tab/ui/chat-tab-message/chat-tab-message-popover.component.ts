import { Component, inject } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-chat-tab-message-popover',
  imports: [TranslatePipe],
  template: `
    <button type="button" (click)="overlay.close('delete')">
      <span class="material-icons" aria-hidden="true">delete</span>
      {{ 'AGENDA_SESSION_CHAT_TAB_DELETE_ITEM' | translate }}
    </button>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      gap: var(--pv-space-3);
      padding: var(--pv-space-3) var(--pv-space-4);
      outline-offset: -4px;
      white-space: nowrap;

      &:hover {
        background: var(--pv-subtle-background);
      }
    }
  `,
})
export class ChatTabMessagePopoverComponent {
  readonly overlay = inject<OverlayRef<'delete'>>(OverlayRef);
}
