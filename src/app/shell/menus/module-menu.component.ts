import { Component, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { MenuFailedComponent } from './menu-failed.component';
import type { MenuModule } from './menu-state.service';
import { ModuleIconComponent } from './module-icon.component';
import { ScrollToSelectedDirective } from './scroll-to-selected.directive';

/** All modules as a list of links, in the left sidebar and in the tab bar's menu. */
@Component({
  selector: 'pv-module-menu',
  imports: [MenuFailedComponent, ModuleIconComponent, RouterLink],
  template: `
    <pv-menu-failed />
    <ul class="pv-menu-list" role="list">
      @for (module of modules(); track module.id) {
        @let selected = module.id === page.selectedModule();
        <li>
          <a
            class="pv-menu-row pv-sidebar-left-list-item-{{ module.id }}"
            [class.selected]="selected"
            [attr.aria-current]="selected ? 'page' : null"
            [info]="'from menu'"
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
  hostDirectives: [{ directive: ScrollToSelectedDirective, inputs: ['selectedModule'] }],
})
export class ModuleMenuComponent {
  readonly modules = input.required<MenuModule[]>();
  readonly moduleClick = output();
  protected readonly page = inject(ScrollToSelectedDirective);
}
