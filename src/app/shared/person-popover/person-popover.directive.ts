import { DestroyRef, Directive, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectText } from '@core/app/i18n/text';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { PressableDirective } from '../directives/pressable.directive';
import type { MinimalPerson } from './person-popover-api.service';

const LABEL = 'PERSON_POPOVER_ARIA_LABEL';

@Directive({
  selector: '[pvPersonPopover]',
  hostDirectives: [PressableDirective],
  // A host that is only a picture gets its label from `title`. On other hosts, an `aria-label` would override the
  // visible text, which voice control relies on.
  host: { '[attr.title]': 'label()', '[style.cursor]': '"pointer"', '(click)': 'display($event)' },
})
export class PersonPopoverDirective {
  readonly pvPersonPopover = input.required<MinimalPerson & { id: number }>();
  readonly showBackdrop = input(true);

  private readonly destroyRef = inject(DestroyRef);
  private readonly overlays = inject(OverlayService);
  private readonly text = injectText();

  protected label(): string {
    return this.text(LABEL, { first_name: this.pvPersonPopover().first_name });
  }

  protected display(event: Event): void {
    this.overlays
      .openPopover({
        component: () => import('./person-popover.component').then((m) => m.PersonPopoverComponent),
        inputs: { person: this.pvPersonPopover() },
        label: this.label(),
        event,
        showBackdrop: this.showBackdrop(),
        cssClass: ['person-popover', 'pv-popover-fit'],
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();
  }
}
