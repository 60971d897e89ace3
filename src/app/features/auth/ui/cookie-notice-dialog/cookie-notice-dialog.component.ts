import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { SafeHtmlDirective } from '@core/content/html/safe-html.directive';
import { readResource } from '@core/data/loading/read-resource';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalComponent } from '@shared/modal/modal.component';
import { CookieNoticeService } from '../../data/legal/cookie-notice.service';

const MUX_PRIVACY_URL = 'https://www.mux.com/privacy';

const GOOGLE_ANALYTICS = { name: 'COOKIE_NOTICE_TABLE_GA_LABEL', purpose: 'COOKIE_NOTICE_TABLE_GA_DESC' };
const MUX = {
  name: 'COOKIE_NOTICE_TABLE_MUX_LABEL',
  purpose: 'COOKIE_NOTICE_TABLE_MUX_DESC',
  link: { url: MUX_PRIVACY_URL, text: MUX_PRIVACY_URL, ending: '' },
};
const HOTJAR = {
  name: 'COOKIE_NOTICE_TABLE_HOTJAR_LABEL',
  purpose: 'COOKIE_NOTICE_TABLE_HOTJAR_DESC',
  link: { url: 'https://help.hotjar.com/', text: 'COOKIE_NOTICE_TABLE_HOTJAR_LINK_TEXT', ending: '. ' },
};

@Component({
  selector: 'pv-cookie-notice-dialog-dialog',
  imports: [IonButton, ModalComponent, NgTemplateOutlet, SafeHtmlDirective, TranslatePipe],
  templateUrl: './cookie-notice-dialog.component.html',
  styleUrl: './cookie-notice-dialog.component.scss',
})
export class CookieNoticeDialogComponent {
  readonly overlay = inject<OverlayRef>(OverlayRef);

  private readonly cookieNotice = inject(CookieNoticeService);
  /** `undefined` until loaded. Until then, the notice leaves out the organiser's trackers. */
  protected readonly tags = readResource({ read: () => this.cookieNotice.getEnabledTags(), suppressErrorToast: true })
    .value;
  protected readonly platformCookies = [GOOGLE_ANALYTICS, MUX];
  protected readonly clientCookies = computed(() => {
    const tags = this.tags();
    return [...(tags?.ga || tags?.gtag ? [GOOGLE_ANALYTICS] : []), ...(tags?.hotjar ? [HOTJAR] : [])];
  });
}
