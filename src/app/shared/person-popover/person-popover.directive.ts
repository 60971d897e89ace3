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
  // Sets `title`, because a host that is only a picture needs a label. Unlike `aria-label`, `title` doesn't replace the
  // visible name of other hosts, which voice control needs.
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
