import { Component, ElementRef, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { observeSize } from '@shared/directives/observe-size';
import { MenuFailedComponent } from '../menu-failed/menu-failed.component';
import { FROM_MENU } from '@core/routing/navigation.actions';
import type { MenuModule } from '../menu-state.service';
import { ModuleIconComponent } from '../module-icon/module-icon.component';

/** The whole menu as a list of links, in the left sidebar and in the tab bar's sheet. */
@Component({
  selector: 'pv-module-menu',
  imports: [MenuFailedComponent, ModuleIconComponent, RouterLink],
  template: `
    <pv-menu-failed />
    <ul class="pv-menu-list" role="list">
      @for (module of modules(); track module.id) {
        @let selected = module.id === selectedModule();
        <li>
          <a
            class="pv-menu-row pv-sidebar-left-list-item-{{ module.id }}"
            [class.selected]="selected"
            [attr.aria-current]="selected ? 'page' : null"
            [info]="fromMenu"
            [routerLink]="module.routeCommands"
            (click)="moduleClick.emit()"
          >
            <pv-module-icon [module]="module" />
            {{ module.name }}
          </a>
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      flex: 1 1 0;
      min-block-size: 9rem;
      overflow-y: auto;
      overscroll-behavior: contain;
      touch-action: pan-y pinch-zoom;
      scrollbar-width: thin;
    }
  `,
})
export class ModuleMenuComponent {
  readonly modules = input.required<MenuModule[]>();
  readonly selectedModule = input<number>();
  readonly moduleClick = output();
  protected readonly fromMenu = FROM_MENU;

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // A menu that opens gets its size anew, and once more when the banner above has loaded.
    observeSize(host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        const entry = host.querySelector('.selected');
        if (!entry) {
          host.scrollTop = 0;
          return;
        }
        // `scrollIntoView` would also move what lies around a menu that is still sliding in.
        const [menu, { top, bottom }] = [host.getBoundingClientRect(), entry.getBoundingClientRect()];
        if (top < menu.top || bottom > menu.bottom) host.scrollTop += (top + bottom - menu.top - menu.bottom) / 2;
      });
  }
}
