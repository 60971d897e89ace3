import type { FocusTrap } from '@angular/cdk/a11y';
import { inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { FocusService } from '@core/interaction/focus.service';
import { takeFocus } from '@core/interaction/take-focus';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { userNavigations } from '@core/routing/user-navigations';
import type { menuController } from '@ionic/core/components';
import { firstValueFrom, fromEvent, merge, ReplaySubject, takeUntil, timeout } from 'rxjs';
import type { SidebarSide } from './navigation.model';

/** How long a tap waits for the menu's code before an error toast appears. */
const TIMEOUT_MS = 5000;

type MenuController = typeof menuController;

/**
 * Opens and closes the two side menus. The menus call `onOpening` and `onClosing`, because the user can also open and
 * close a menu without this service, such as with a swipe or the Escape key.
 */
@Service()
export class SidebarService {
  private readonly focusService = inject(FocusService);
  private readonly toastService = inject(ToastService);
  private readonly side = signal<SidebarSide | undefined>(undefined);
  /** Ionic's controller of each menu. It loads with the menus' code, after the first page has opened. */
  private readonly controllers: Record<SidebarSide, ReplaySubject<MenuController>> = {
    left: new ReplaySubject(1),
    right: new ReplaySubject(1),
  };
  private opening: Promise<unknown> | undefined;
  private trap: Promise<FocusTrap | undefined> | undefined;
  private lastFocusOutside: HTMLElement | undefined;

  /** The side of the menu that is open over the page. Menus that are always visible next to it don't count. */
  readonly openMenuSide = this.side.asReadonly();

  constructor() {
    const router = inject(Router);
    userNavigations(router)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        const side = this.side();
        // Ignores the browser's Back button, which may only have closed a dialog over the menu.
        if (side && router.currentNavigation()?.trigger === 'imperative') void this.close(side);
      });
    // Tracks the last focused element outside the menus, so that `onClosed` can focus it again. While a menu closes,
    // Ionic removes the focus from the page or dialog that the menu has just opened.
    fromEvent(window, 'focus', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => {
        if (target instanceof HTMLElement && !target.closest('ion-menu, ion-alert, .cdk-focus-trap-anchor')) {
          this.lastFocusOutside = target;
        }
      });
  }

  open(side: SidebarSide): void {
    // Any further input cancels the wait for the menu.
    const nextInput$ = merge(
      ...['click', 'keydown', 'popstate'].map((type) => fromEvent(window, type, { capture: true })),
    );
    const controller$ = this.controllers[side].pipe(timeout({ first: TIMEOUT_MS }), takeUntil(nextInput$));
    this.opening = firstValueFrom(controller$, { defaultValue: undefined }).then(
      (menus) => menus?.open(side),
      () => this.toastService.error(),
    );
  }

  async close(side: SidebarSide): Promise<void> {
    if (this.side() !== side) return;
    this.reset();
    // Waits, because Ionic doesn't close a menu that is still sliding in.
    await this.opening;
    const menus = await firstValueFrom(this.controllers[side]);
    await menus.close(side);
  }

  onLoaded(side: SidebarSide, controller: MenuController): void {
    this.controllers[side].next(controller);
  }

  onOpening(side: SidebarSide): void {
    this.side.set(side);
  }

  onOpened(side: SidebarSide): void {
    if (this.side() === side) this.trap = this.focusService.trapFocusByElementId(`${side}-menu`);
  }

  onClosing(side: SidebarSide): void {
    if (this.side() === side) this.reset();
  }

  /**
   * Restores the focus that Ionic removes while a menu closes: to the page or dialog that the menu has opened, or
   * otherwise to the button that opened the menu.
   */
  onClosed(side: SidebarSide): void {
    this.onClosing(side);
    const { activeElement, body } = document;
    const isUnclaimed = activeElement === body || activeElement?.closest('ion-menu');
    if (isUnclaimed && this.lastFocusOutside) takeFocus(this.lastFocusOutside);
  }

  /** Marks the menu as closed, and removes its focus trap. */
  reset(): void {
    this.side.set(undefined);
    void this.trap?.then((trap) => trap?.destroy());
    this.trap = undefined;
  }
}
