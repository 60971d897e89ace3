import { DOCUMENT, inject, Service, signal } from '@angular/core';
import type { FocusTrap } from '@angular/cdk/a11y';
import { MenuController } from '@ionic/angular/menu-controller';
import { FocusService } from '../focus/focus.service';
import type { SidebarSide } from './navigation.model';

/** Opens and closes the two side menus. The layout reports back, since a swipe or Escape moves them too. */
@Service()
export class SidebarService {
  private readonly document = inject(DOCUMENT);
  private readonly focus = inject(FocusService);
  private readonly menus = inject(MenuController);
  private readonly side = signal<SidebarSide | undefined>(undefined);
  private opening: Promise<unknown> | undefined;
  private trap: Promise<FocusTrap | undefined> | undefined;
  private opener: Element | null = null;

  /** The menu that lies over the page. A menu that stands beside the page is not open in this sense. */
  readonly openSide = this.side.asReadonly();

  open(side: SidebarSide): void {
    this.opener = this.document.activeElement;
    this.opening = this.menus.open(side);
  }

  async close(side: SidebarSide): Promise<void> {
    if (this.side() !== side) return;
    this.reset();
    // The toolkit ignores a menu that is still sliding in.
    await this.opening;
    await this.menus.close(side);
  }

  onOpening(side: SidebarSide): void {
    this.side.set(side);
  }

  onOpened(side: SidebarSide): void {
    if (this.side() === side) this.trap = this.focus.trapFocusByElementId(`${side}-menu`);
  }

  onClosing(side: SidebarSide): void {
    if (this.side() === side) this.reset();
  }

  /** Hands the focus back to the button that opened the menu, unless a page or a dialog has taken it. */
  onClosed(side: SidebarSide): void {
    this.onClosing(side);
    const { activeElement, body } = this.document;
    const isUnclaimed = activeElement === body || activeElement?.closest('ion-menu');
    if (isUnclaimed && this.opener instanceof HTMLElement) this.opener.focus();
    this.opener = null;
  }

  /** Frees the page and the focus. */
  reset(): void {
    this.side.set(undefined);
    void this.trap?.then((trap) => trap?.destroy());
    this.trap = undefined;
  }
}
