import { Component, ElementRef, inject } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslateService } from '@ngx-translate/core';
import english from 'emoji-picker-element/i18n/en';
import Picker from 'emoji-picker-element/picker';
import { EMOJI_LANGUAGES } from './emoji-languages';

/** Hides the last two categories, symbols and flags. The picker has no option to omit them. */
const HIDDEN_CATEGORIES_STYLES = `
  .indicator { --num-groups: 7; }
  .nav { grid-template-columns: repeat(7, 1fr) !important; }
  .nav-button:nth-last-child(-n + 2) { display: none; }
`;

/** Removes one of the eight columns on the smallest phones, where eight don't fit into the popover. */
const SMALL_PHONE_STYLES = '@media (width < 348px) { :host { --num-columns: 7; } }';

@Component({
  selector: 'pv-emoji-picker-popover',
  template: '',
  styles: `
    :host {
      display: grid;
      inline-size: min(348px, 100vw - var(--pv-space-6));
      block-size: 355px;
    }
  `,
})
export class EmojiPickerPopoverComponent {
  readonly overlay = inject<OverlayRef<string>>(OverlayRef);

  constructor() {
    const translate = inject(TranslateService);
    const { texts = english, names } = EMOJI_LANGUAGES[translate.getCurrentLang() ?? ''] ?? {};
    const picker = new Picker({
      i18n: { ...texts, searchLabel: injectText()('SHARED_SEARCH') },
      locale: names ?? 'en',
      dataSource: names ? `assets/emoji/${names}/cldr/data.json` : 'assets/emoji/data.json',
      emojiVersion: 15,
    });
    picker.className = 'light';
    // The sizes are in pixels, so that emoji, like other icons, don't grow with the user's text size.
    picker.style.cssText =
      'width: 100%; height: 355px; --emoji-size: 22px; --emoji-padding: 8px; --border-size: 0; --indicator-color: var(--pv-primary-on-card, var(--pv-primary-color)); --input-border-color: #767676';
    picker.shadowRoot?.append(
      Object.assign(document.createElement('style'), { textContent: HIDDEN_CATEGORIES_STYLES + SMALL_PHONE_STYLES }),
    );
    picker.addEventListener('emoji-click', ({ detail }) => this.overlay.close(detail.unicode));
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.append(picker);
  }
}
