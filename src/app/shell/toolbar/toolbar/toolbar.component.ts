import { afterEveryRender, Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { BadgeCountsService } from '@core/app/title/badge-counts.service';
import { TitleService } from '@core/app/title/title.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { NavigationHistoryFacadeService } from '@core/navigation/history/navigation-history-facade.service';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { ChatFacadeService } from '@features/chat/data/chat-facade.service';
import { ChatPopupService } from '@features/chat/data/chat-popup.service';
import { isUnread } from '@features/chat/data/chat-rules';
import { ChatPopupActions } from '@features/chat/data/chat.actions';
import { Store } from '@ngrx/store';
import { MenuStateService } from '../../menus/menu-state.service';
import { NetworkStatusService } from '../network-status.service';
import { ToolbarLeftComponent } from '../toolbar-left/toolbar-left.component';
import { ToolbarRightComponent } from '../toolbar-right/toolbar-right.component';
import { ToolbarService } from '../toolbar.service';

/**
 * Matches a page's own heading. On a page with `data-late-heading`, the heading appears only after loading, so the
 * page's spinner counts as the heading until then.
 */
const HEADINGS = 'main :is(h1, pv-person-header, [data-late-heading] pv-load-state pv-loading-spinner)';

@Component({
  selector: 'pv-toolbar',
  imports: [ToolbarLeftComponent, ToolbarRightComponent],
  templateUrl: './toolbar.component.html',
  styleUrl: './toolbar.component.scss',
})
export class ToolbarComponent {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly badgeCounts = inject(BadgeCountsService);
  private readonly history = inject(NavigationHistoryService);
  protected readonly sidebar = inject(SidebarService);
  protected readonly toolbar = inject(ToolbarService);

  readonly shouldShowSidebar = input.required<boolean>();

  private readonly lastNavigation = inject(Router).lastSuccessfulNavigation;
  private readonly newestEntry = toSignal(inject(NavigationHistoryFacadeService).getCurrentState());
  private readonly usePopup = toSignal(inject(ChatPopupService).usePopup(), { initialValue: false });
  protected readonly popupOpen = toSignal(inject(ChatFacadeService).getPopupOpen(), { initialValue: false });
  private readonly chats = toSignal(inject(ChatFacadeService).getChats(), { initialValue: [] });
  private readonly popup = toSignal(inject(ChatFacadeService).getPopup());
  protected readonly alertsBadge = toSignal(this.badgeCounts.getCount('alerts'), { initialValue: 0 });
  protected readonly chatBadge = toSignal(this.badgeCounts.getCount('chat'), { initialValue: 0 });
  protected readonly canGoBack = toSignal(this.history.canGoBack(), { initialValue: false });
  /** Whether the Back arrow is about to appear. The title then fades in late, so that the arrow doesn't move it. */
  protected readonly awaitsArrow = computed(() => {
    const newest = this.newestEntry()?.name;
    const url = this.lastNavigation()?.finalUrl?.toString();
    return !this.canGoBack() && !!newest && newest !== url;
  });
  protected readonly isOffline = inject(NetworkStatusService).isOffline;
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly settings = toSignal(this.appCore.getAppSettings());
  protected readonly canChat = computed(() => !!(this.settings()?.can_chat && this.person()?.chat_enabled));

  private readonly homeId = inject(Store).selectSignal(NavigationSelectors.homeId);
  private readonly moduleId = inject(MenuStateService).selectedModuleId;
  private readonly title = inject(TitleService).pageTitle;
  /** Whether the page shows its own heading, or will once it has loaded. */
  private readonly hasHeading = signal(false);
  protected readonly pageTitle = computed(() =>
    this.hasHeading() || this.moduleId() === this.homeId() ? undefined : this.title(),
  );

  constructor() {
    afterEveryRender({ read: () => this.hasHeading.set(!!document.querySelector(HEADINGS)) });
  }

  protected goBack(): void {
    this.history.back();
  }

  protected onChatClick(): void {
    if (!this.usePopup()) this.openUserPage(USER_ROUTE_PATHS.chat);
    else if (this.popupOpen()) this.appCore.dispatch(ChatPopupActions.close());
    else {
      // The badge shows that there are new messages. If they aren't in the last open chat, opens the list of chats
      // instead.
      if (this.chatBadge() && !this.isLastChatUnread()) this.appCore.dispatch(ChatPopupActions.enterList());
      this.appCore.dispatch(ChatPopupActions.open());
    }
  }

  protected onAlertsClick(): void {
    this.openUserPage(USER_ROUTE_PATHS.alerts);
  }

  private isLastChatUnread(): boolean {
    const chat = this.chats().find(({ id }) => id === this.popup()?.chatId);
    const me = this.person();
    return !!chat && !!me && isUnread(chat, me.id);
  }

  private openUserPage(page: string): void {
    this.appCore.dispatch(NavigationActions.goToAppUserPage({ urlSegments: [page], extras: { info: 'by tap' } }));
  }
}
