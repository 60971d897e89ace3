import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';

/** A borderless button for an action such as adding, e-mailing or deleting notes. */
@Component({
  selector: 'pv-note-action',
  imports: [BusyDirective, TranslatePipe],
  template: `
    <button type="button" [pvBusy]="busy()" (click)="pressed.emit()">
      @if (icon()) {
        <span class="material-icons" aria-hidden="true" [class.pv-mirror]="mirrorInRtl()">{{ icon() }}</span>
      }
      {{ label() | translate }}
    </button>
  `,
  styleUrl: './note-action.component.scss',
})
export class NoteActionComponent {
  readonly label = input.required<string>();
  readonly icon = input<string>();
  readonly mirrorInRtl = input(false);
  readonly busy = input(false);
  readonly pressed = output();
}
