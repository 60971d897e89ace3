import { afterNextRender, Component, computed, inject, input, signal } from '@angular/core';
import type { SidebarSide } from '@core/navigation/menus/navigation.model';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { IonMenu } from '@ionic/angular/ion-menu';
import { menuController } from '@ionic/core/components';
import { TranslatePipe } from '@ngx-translate/core';
import { SidebarLeftContainerComponent } from '../sidebar-left-container/sidebar-left-container.component';
import { SidebarRightComponent } from '../sidebar-right/sidebar-right.component';

/** A menu that slides in from the left or right. On a wide screen, the left menu is next to the page instead. */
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
      [inert]="isLeft() && sidebar.openMenuSide() === 'right'"
      [side]="isLeft() ? 'start' : 'end'"
      [swipeGesture]="hasSlidIn()"
      (ionWillOpen)="hasSlidIn.set(true); sidebar.onOpening(side())"
      (ionDidOpen)="sidebar.onOpened(side())"
      (ionWillClose)="sidebar.onClosing(side())"
      (ionDidClose)="hasSlidIn() && sidebar.onClosed(side()); hasSlidIn.set(false)"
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
   * Whether the menu has slid in. Only then can a swipe close the menu. A swipe never opens the menu, because
   * calendars, maps and sliders use swipes themselves. While this is `false`, the template ignores `ionDidClose`: Ionic
   * also emits it when a menu is disabled, or when the split pane shows the menu next to the page.
   */
  protected readonly hasSlidIn = signal(false);
  protected readonly isLeft = computed(() => this.side() === 'left');

  constructor() {
    afterNextRender(() => this.sidebar.onLoaded(this.side(), menuController));
  }
}
