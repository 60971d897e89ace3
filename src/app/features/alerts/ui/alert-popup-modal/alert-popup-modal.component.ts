import { Component, inject, input } from '@angular/core';
import type { AlertRecord } from '@core/alerts/alert.model';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ModalComponent } from '@shared/modal/modal.component';

@Component({
  selector: 'pv-alert-popup-modal',
  imports: [CompileHtmlDirective, ModalComponent],
  template: `
    <pv-modal icon="notifications_active" [header]="alert().title" (closeClicked)="overlay.close('read')">
      <div class="body" tabindex="0" [pvCompileHtml]="alert().description_rich"></div>
    </pv-modal>
  `,
  styles: `
    .body {
      padding: var(--pv-space-5);
      overflow: auto;
      outline-offset: -2px;
    }
  `,
})
export class AlertPopupModalComponent {
  readonly overlay = inject<OverlayRef<'read'>>(OverlayRef);
  readonly alert = input.required<AlertRecord>();
}
