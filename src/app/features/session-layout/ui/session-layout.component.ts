import { Component, computed, input } from '@angular/core';
import type { SessionLayout } from './session-layout';
import { SessionTabEnum, type SessionTab } from './session-tab.model';

/**
 * The heading, tabs and content of a session or a poster. When the screen is rotated or resized, the style sheet only
 * moves these elements, and none is recreated. So videos and calls continue, and text fields keep their text.
 */
@Component({
  selector: 'pv-session-layout',
  template: `
    <div class="sponsor"><ng-content select="[layoutSponsor]" /></div>
    <div class="heading"><ng-content select="[layoutHeading]" /></div>
    <div class="tabs"><ng-content select="[layoutTabs]" /></div>
    <div class="content" tabindex="0"><ng-content /></div>
  `,
  styleUrl: './session-layout.component.scss',
  host: { '[class]': 'layout()', '[class.shows-pane]': 'showsPane()' },
})
export class SessionLayoutComponent {
  readonly layout = input.required<SessionLayout>();
  readonly currentTab = input.required<SessionTab | null | undefined>();

  protected readonly showsPane = computed(() => !!this.currentTab() && this.currentTab() !== SessionTabEnum.Content);
}
