import { afterRenderEffect, Component, input, signal, viewChild, type ElementRef } from '@angular/core';
import { observeSize } from '@core/device/browser/observe-size';
import { TranslatePipe } from '@ngx-translate/core';
import { merge, timer } from 'rxjs';

@Component({
  selector: 'pv-truncated-text',
  imports: [TranslatePipe],
  template: `
    <span #block dir="auto" [class.truncated]="truncated()" [style.-webkit-line-clamp]="lines()">{{ text() }}</span>
    @if (overflows() || !truncated()) {
      &ngsp;
      <button type="button" [attr.aria-expanded]="!truncated()" (click)="truncated.set(!truncated())">
        {{ (truncated() ? 'TRUNCATED_TEXT_SEE_MORE' : 'TRUNCATED_TEXT_SEE_LESS') | translate }}
      </button>
    }
  `,
  styles: `
    @use 'colours';

    .truncated {
      display: -webkit-box;
      -webkit-box-orient: vertical;
      overflow: hidden;
      inline-size: fit-content;
    }

    button {
      min-block-size: 24px;
      color: colours.on-card(link);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-strong);
    }
  `,
})
export class TruncatedTextComponent {
  private readonly block = viewChild.required<ElementRef<Element>>('block');

  readonly text = input.required<string>();
  readonly lines = input(2);

  protected readonly truncated = signal(true);
  protected readonly overflows = signal(false);

  constructor() {
    afterRenderEffect((onCleanup) => {
      this.text();
      // Measures the text only while it is truncated, because the full text never overflows.
      if (!this.truncated()) return;
      const block = this.block().nativeElement;
      const measuring = merge(timer(300), observeSize(block)).subscribe(() =>
        this.overflows.set(block.scrollHeight - block.clientHeight > 1),
      );
      onCleanup(() => measuring.unsubscribe());
    });
  }
}
