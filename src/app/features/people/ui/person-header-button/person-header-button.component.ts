import { Component, input, output } from '@angular/core';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { IconComponent } from '@shared/icon/icon.component';

@Component({
  selector: 'pv-person-header-button',
  imports: [BusyDirective, IconComponent, IonRippleEffect, TranslatePipe],
  template: `
    <button
      type="button"
      class="ion-activatable"
      [class]="classes()"
      [attr.aria-label]="label() | translate"
      [pvBusy]="busy()"
      (click)="clicked.emit()"
    >
      @if (icon() === 'website') {
        <pv-svg-icon name="website" />
      } @else {
        <span class="material-icons" aria-hidden="true">{{ icon() }}</span>
      }
      <span class="label">{{ label() | translate }}</span>
      <ion-ripple-effect />
    </button>
  `,
  styleUrl: './person-header-button.component.scss',
})
export class PersonHeaderButtonComponent {
  readonly icon = input.required<string>();
  /** A translation key. */
  readonly label = input.required<string>();
  readonly classes = input('');
  readonly busy = input(false);
  readonly clicked = output();
}
