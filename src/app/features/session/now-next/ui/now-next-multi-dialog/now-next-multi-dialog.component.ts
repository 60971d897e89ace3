import { Component, input, output, viewChild, type ElementRef } from '@angular/core';
import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { TranslatePipe } from '@ngx-translate/core';
import { scrollInlineBy } from '@shared/scrolling/scroll-behavior';
import { trackScrollLimits } from '@shared/scrolling/scroll-limits';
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

  protected readonly scrollLimits = trackScrollLimits(this.strip);

  protected move(steps: number): void {
    scrollInlineBy(this.strip().nativeElement, steps * STEP_PX);
  }
}
