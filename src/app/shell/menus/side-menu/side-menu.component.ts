import { afterNextRender, Component, computed, inject, input, signal } from '@angular/core';
import type { SidebarSide } from '@core/navigation/menus/navigation.model';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { IonMenu } from '@ionic/angular/ion-menu';
import { menuController } from '@ionic/core/components';
import { TranslatePipe } from '@ngx-translate/core';
import { SidebarLeftContainerComponent } from '../sidebar-left-container/sidebar-left-container.component';
import { SidebarRightComponent } from '../sidebar-right/sidebar-right.component';

/** Slides in from its side. On a wide screen the left one stands beside the page instead. */
@Component({
  selector: 'pv-side-menu',
  imports: [IonMenu, SidebarLeftContainerComponent, SidebarRightComponent, TranslatePipe],
  template: `
    <ion-menu
      contentId="app-content"
      [class.menu-left]="isLeft()"
      [attr.aria-label]="(isLeft() ? 'SIDEBAR_LEFT_LABEL' : 'SIDEBAR_RIGHT_LABEL') | translate"
      [disabled]="disabled()"
      [id]="side() + '-menu'"
      [menuId]="side()"
      [inert]="isLeft() && sidebar.openSide() === 'right'"
      [side]="isLeft() ? 'start' : 'end'"
      [swipeGesture]="isOut()"
      (ionWillOpen)="isOut.set(true); sidebar.onOpening(side())"
      (ionDidOpen)="sidebar.onOpened(side())"
      (ionWillClose)="sidebar.onClosing(side())"
      (ionDidClose)="isOut() && sidebar.onClosed(side()); isOut.set(false)"
    >
      @if (!isLeft()) {
        <pv-sidebar-right />
      } @else if (!disabled()) {
        <pv-sidebar-left-container />
      }
    </ion-menu>
  `,
  styleUrl: './side-menu.component.scss',
})
export class SideMenuComponent {
  protected readonly sidebar = inject(SidebarService);

  readonly side = input.required<SidebarSide>();
  readonly disabled = input.required<boolean>();

  /**
   * Only a menu that is out follows a swipe, which closes it. If a swipe could open one, it would be lost to a
   * calendar, a map or a slider. Ionic reports a menu as closed also when it is disabled, or comes to stand beside the
   * page.
   */
  protected readonly isOut = signal(false);
  protected readonly isLeft = computed(() => this.side() === 'left');

  constructor() {
    afterNextRender(() => this.sidebar.onLoaded(this.side(), menuController));
  }
}
