import { Component, input, output } from '@angular/core';

/**
 * A list row that is a single button. Shows the projected content as an image, then the name, then the content marked
 * `rowEnd` or else an arrow.
 */
@Component({
  selector: 'pv-list-row',
  template: `
    <span class="picture" aria-hidden="true"><ng-content /></span>
    <h3>
      <button type="button" class="pv-stretched" (click)="pressed.emit()">
        <bdi>{{ name() }}</bdi>
        @if (screenReaderHint()) {
          <span class="pv-visually-hidden">{{ screenReaderHint() }}</span>
        }
      </button>
    </h3>
    <ng-content select="[rowEnd]">
      <span class="material-icons glyph" aria-hidden="true" [class.pv-mirror]="!leavesApp()">
        {{ leavesApp() ? 'open_in_new' : 'chevron_right' }}
      </span>
    </ng-content>
  `,
  styleUrl: './list-row.component.scss',
  host: { class: 'pv-card pv-card--tappable' },
})
export class ListRowComponent {
  readonly name = input.required<string>();
  /** Read out after the name, but not visible. */
  readonly screenReaderHint = input<string>();
  readonly leavesApp = input(false);
  readonly pressed = output();
}
