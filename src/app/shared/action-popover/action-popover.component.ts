import { Component, computed, inject, input } from '@angular/core';
import { attendeeLink } from '@core/content/links/safe-url';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { TranslatePipe } from '@ngx-translate/core';
import { ACTION_POPOVER_TEXTS, type ActionPopoverType } from './action-popover.model';

@Component({
  selector: 'pv-action-popover',
  imports: [TranslatePipe],
  templateUrl: './action-popover.component.html',
  styleUrl: './action-popover.component.scss',
})
export class ActionPopoverComponent {
  private readonly overlay = inject(OverlayRef);
  private readonly toastService = inject(ToastService);
  private readonly urls = inject(UrlUtilityService);

  readonly actionType = input.required<ActionPopoverType>();
  readonly actionContent = input.required<string>();

  protected readonly texts = computed(() => ACTION_POPOVER_TEXTS[this.actionType()]);
  protected readonly buttons = computed(() => [
    { glyph: 'content_copy', hint: 'ACTION_POPOVER_COPY_HINT', run: () => void this.copy() },
    { glyph: this.texts().glyph, hint: this.texts().hint, run: () => this.openContent() },
    { glyph: 'close', hint: 'ACTION_POPOVER_CLOSE_HINT', run: () => this.overlay.close() },
  ]);

  private async copy(): Promise<void> {
    this.overlay.close();
    try {
      await navigator.clipboard.writeText(this.actionContent());
      this.toastService.success(this.texts().toast);
    } catch {
      this.toastService.error();
    }
  }

  private openContent(): void {
    const content = this.actionContent();
    if (this.actionType() === 'phone') this.urls.openPhoneNumber(content);
    else if (this.actionType() === 'email') this.urls.openEmail(content);
    else void this.urls.open(attendeeLink(content));
    this.overlay.close();
  }
}
