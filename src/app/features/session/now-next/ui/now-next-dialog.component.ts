import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { TEXT_FIELDS } from '@core/interaction/is-keyboard-in-use';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { NowNextMultiDialogComponent } from './now-next-multi-dialog/now-next-multi-dialog.component';
import { NowNextSingleDialogComponent } from './now-next-single-dialog/now-next-single-dialog.component';

@Component({
  selector: 'pv-now-next-dialog',
  imports: [NowNextMultiDialogComponent, NowNextSingleDialogComponent],
  template: `
    @let appBanner = settings()?.theme?.banner_image;
    @if (nextItems().length > 1) {
      <pv-now-next-multi-dialog
        [nextItems]="nextItems()"
        [appBanner]="appBanner"
        [sidebarCollapsed]="!!sidebarCollapsed()"
        (goToItem)="overlay.close($event)"
      />
    } @else if (nextItems()[0]; as nextItem) {
      <pv-now-next-single-dialog
        [nextItem]="nextItem"
        [appBanner]="appBanner"
        (goToItem)="overlay.close(nextItem)"
        (closeClicked)="overlay.close()"
      />
    }
  `,
  styles: `
    @use 'breakpoints';

    :host {
      align-items: end;
      padding: var(--pv-space-4) var(--pv-space-4) calc(var(--pv-space-4) + var(--ion-safe-area-bottom, 0px));

      // Only the dialog itself receives taps. Taps next to it reach the backdrop, which closes the dialog.
      > * {
        padding: var(--pv-space-4);
        border-radius: var(--pv-radius-large);
        background: var(--pv-card-background);
        box-shadow: var(--pv-shadow-overlay);
        pointer-events: auto;
      }
    }

    // Places the dialog where it doesn't cover the text field: next to the tabs or, on a narrow screen, at the top of
    // the area above the keyboard.
    :host(.spares-field) {
      @include breakpoints.from(lg) {
        padding-inline-end: calc(380px + var(--pv-space-4));
      }

      @include breakpoints.below(lg) {
        margin-block-start: var(--top);
        padding-block-start: calc(var(--pv-space-4) + var(--ion-safe-area-top, 0px));
      }
    }
  `,
  host: { '[class.spares-field]': 'sparesField', '[style.--top.px]': 'top' },
})
export class NowNextDialogComponent {
  readonly overlay = inject<OverlayRef<ScheduledItem>>(OverlayRef);
  readonly nextItems = input.required<ScheduledItem[]>();

  protected readonly sparesField = isWritingBelow();
  protected readonly top = visualViewport?.offsetTop;
  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly sidebarCollapsed = toSignal(inject(NavigationFacadeService).getLeftSidebarCollapsed());
}

/** Whether the focused text field is in the lower half of the window, where the dialog would cover it. */
function isWritingBelow(): boolean {
  const field = document.activeElement;
  return !!field?.matches(TEXT_FIELDS) && field.getBoundingClientRect().bottom > innerHeight / 2;
}
