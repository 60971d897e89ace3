import { afterEveryRender, Component, computed, DOCUMENT, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { BadgeCountsService } from '@core/badges/badge-counts.service';
import { NavigationSelectors } from '@core/menus/navigation.selectors';
import { NavigationHistoryFacadeService } from '@core/navigation-history/navigation-history-facade.service';
import { NavigationHistoryService } from '@core/navigation-history/navigation-history.service';
import { SidebarService } from '@core/menus/sidebar.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { TitleService } from '@core/routing/title.service';
import { ChatFacadeService } from '@features/chat/data/chat-facade.service';
import { isUnread } from '@features/chat/data/chat-rules';
import { ChatPopupService } from '@features/chat/data/chat-popup.service';
import { ChatPopupActions } from '@features/chat/data/chat.actions';
import { Store } from '@ngrx/store';
import { MenuStateService } from '../../menus/menu-state.service';
import { NetworkStatusService } from '../network-status.service';
import { ToolbarLeftComponent } from '../toolbar-left/toolbar-left.component';
import { ToolbarRightComponent } from '../toolbar-right/toolbar-right.component';
import { ToolbarService } from '../toolbar.service';

/** These have a heading as soon as they have loaded. */
const LATE_PAGES = 'pv-new-personal-agenda-page, pv-user-badge-page, pv-user-profile-page, pv-vod-landing-page';
const HEADINGS = `main :is(h1, pv-person-header, :is(${LATE_PAGES}) pv-load-state pv-loading-spinner)`;

@Component({
  selector: 'pv-toolbar',
  imports: [ToolbarLeftComponent, ToolbarRightComponent],
  templateUrl: './toolbar.component.html',
  styleUrl: './toolbar.component.scss',
})
export class ToolbarComponent {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly badges = inject(BadgeCountsService);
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
  protected readonly alertsBadge = toSignal(this.badges.getCount('alerts'), { initialValue: 0 });
  protected readonly chatBadge = toSignal(this.badges.getCount('chat'), { initialValue: 0 });
  protected readonly canGoBack = toSignal(this.history.canGoBack(), { initialValue: false });
  /** The arrow comes a moment later than its page, and would push the name aside. */
  protected readonly awaitsArrow = computed(() => {
    const [newest, url] = [this.newestEntry()?.name, this.lastNavigation()?.finalUrl?.toString()];
    return !this.canGoBack() && !!newest && newest !== url;
  });
  protected readonly isOffline = inject(NetworkStatusService).isOffline;
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly settings = toSignal(this.appCore.getAppSettings());
  protected readonly canChat = computed(() => !!(this.settings()?.can_chat && this.person()?.chat_enabled));

  private readonly homeId = inject(Store).selectSignal(NavigationSelectors.homeId);
  private readonly moduleId = inject(MenuStateService).selectedModuleId;
  private readonly title = inject(TitleService).pageTitle;
  /** The page says itself what it is, or will once it has loaded. */
  private readonly hasHeading = signal(false);
  protected readonly pageTitle = computed(() =>
    this.hasHeading() || this.moduleId() === this.homeId() ? undefined : this.title(),
  );

  constructor() {
    const page = inject(DOCUMENT);
    afterEveryRender({ read: () => this.hasHeading.set(!!page.querySelector(HEADINGS)) });
  }

  protected goBack(): void {
    this.history.back();
  }

  protected onChatClick(): void {
    if (!this.usePopup()) this.openUserPage(USER_ROUTE_PATHS.chat);
    else if (this.popupOpen()) this.appCore.dispatch(ChatPopupActions.close());
    else {
      // Whoever taps the number looks for what is new, which may be in another chat than the one that was open last.
      if (this.chatBadge() && !this.hasNewsInLastChat()) this.appCore.dispatch(ChatPopupActions.enterList());
      this.appCore.dispatch(ChatPopupActions.open());
    }
  }

  protected onAlertsClick(): void {
    this.openUserPage(USER_ROUTE_PATHS.alerts);
  }

  private hasNewsInLastChat(): boolean {
    const [chat, me] = [this.chats().find(({ id }) => id === this.popup()?.chatId), this.person()];
    return !!chat && !!me && isUnread(chat, me.id);
  }

  private openUserPage(page: string): void {
    this.appCore.dispatch(NavigationActions.goToAppUserPage({ urlSegments: [page], extras: { info: 'by tap' } }));
  }
}
