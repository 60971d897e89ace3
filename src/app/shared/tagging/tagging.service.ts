import { inject, Service } from '@angular/core';
import { FormControl } from '@angular/forms';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import type { Observable } from 'rxjs';
import { transformDataToHtml, transformHtmlToData, type TaggedPerson } from './mentions';

@Service()
export class TaggingService {
  private readonly overlays = inject(OverlayService);

  readonly transformDataToHtml = transformDataToHtml;
  readonly transformHtmlToData = transformHtmlToData;

  /**
   * Emits the selected person, or `undefined` if the user closes the picker without a selection. `search` may already
   * contain text.
   */
  openTaggingList(
    anchor: Element,
    search = new FormControl<string | null>(null),
  ): Observable<TaggedPerson | undefined> {
    return this.overlays.openPopover({
      component: () => import('./tagging-list/tagging-list.component').then((m) => m.TaggingListComponent),
      inputs: { search },
      label: 'TAGS_SEARCH_PLACEHOLDER',
      event: { target: anchor } as unknown as Event,
      cssClass: ['mention-popup-popover', 'pv-popover-fit'],
      animated: false,
      showBackdrop: false,
      // Keeps the phone's keyboard open for the search field.
      keyboardClose: false,
    });
  }
}
