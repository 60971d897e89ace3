import { afterRenderEffect, Component, input, output, signal, viewChild, type ElementRef } from '@angular/core';
import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { TranslatePipe } from '@ngx-translate/core';
import { observeSize } from '@shared/directives/observe-size';
import { NowNextCardComponent } from '../now-next-card/now-next-card.component';

const STEP_PX = 300;

@Component({
  selector: 'pv-now-next-multi-dialog',
  imports: [NowNextCardComponent, TranslatePipe],
  templateUrl: './now-next-multi-dialog.component.html',
  styleUrl: './now-next-multi-dialog.component.scss',
  host: { '[class.sidebar-collapsed]': 'sidebarCollapsed()' },
})
export class NowNextMultiDialogComponent {
  private readonly strip = viewChild.required<ElementRef<Element>>('strip');

  readonly nextItems = input.required<readonly ScheduledItem[]>();
  readonly appBanner = input<string | null>();
  readonly sidebarCollapsed = input(false);
  readonly goToItem = output<ScheduledItem>();

  protected readonly canGoBack = signal(false);
  protected readonly canGoForward = signal(false);

  constructor() {
    afterRenderEffect((onCleanup) => {
      const watching = observeSize(this.strip().nativeElement).subscribe(() => this.measure());
      onCleanup(() => watching.unsubscribe());
    });
  }

  protected measure(): void {
    const { scrollLeft, scrollWidth, clientWidth } = this.strip().nativeElement;
    // Right to left, the position counts down from zero.
    const position = Math.abs(scrollLeft);
    this.canGoBack.set(position > 0);
    this.canGoForward.set(scrollWidth - clientWidth - position >= 1);
  }

  protected move(steps: number): void {
    const strip = this.strip().nativeElement;
    strip.scrollBy({ left: steps * (getComputedStyle(strip).direction === 'rtl' ? -STEP_PX : STEP_PX) });
  }
}
