import { LiveAnnouncer, type AriaLivePoliteness } from '@angular/cdk/a11y';
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

const ANNOUNCEMENT_DURATION_MS = 6000;

/** Translates a message, and lets screen readers announce it. */
@Service()
export class TranslatedLiveAnnouncerService {
  private readonly announcer = inject(LiveAnnouncer);
  private readonly translate = inject(TranslateService);

  announce(key: string, options: { translateParams?: Record<string, unknown>; politeness?: AriaLivePoliteness }): void {
    this.translate
      .get(key, options.translateParams)
      .subscribe((text: string) => void this.announcer.announce(text, options.politeness, ANNOUNCEMENT_DURATION_MS));
  }
}
