import { Component, computed, input, output } from '@angular/core';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { enabledTabs } from '@features/session-layout/ui/enabled-tabs';
import { SessionTabBarComponent } from '@features/session-layout/ui/session-tab-bar.component';
import { SessionTabEnum, type SessionTab } from '@features/session-layout/ui/session-tab.model';
import { TranslatePipe } from '@ngx-translate/core';
import { AgendaSessionChatTabComponent } from '../../chat-tab/ui/agenda-session-chat-tab.component';
import { AgendaSessionFeedbackTabComponent } from '../../feedback-tab/session-feedback-tab.component';
import { AgendaSessionNotesTabComponent } from '../../notes-tab/ui/notes-tab/notes-tab.component';
import { AgendaSessionPollTabComponent } from '../../poll-tab/session-poll-tab.component';
import { QandaPanelComponent } from '../../qanda-tab/ui/qanda-panel/qanda-panel.component';

/** The tab bar and the current tab's pane. Each change of tab creates a new pane, but keeps this component. */
@Component({
  selector: 'pv-session-live-stream-tabs',
  imports: [
    AgendaSessionChatTabComponent,
    AgendaSessionFeedbackTabComponent,
    AgendaSessionNotesTabComponent,
    AgendaSessionPollTabComponent,
    QandaPanelComponent,
    SessionTabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './session-live-stream-tabs.component.html',
  styleUrl: './session-live-stream-tabs.component.scss',
})
export class SessionLiveStreamTabsComponent {
  readonly session = input.required<SessionRecord>();
  readonly currentTab = input.required<SessionTab>();
  readonly tabNotifications = input.required<readonly SessionTab[]>();
  readonly loggedIn = input.required<boolean>();
  /** `false` if the content is visible next to the tabs. */
  readonly hasContentTab = input.required<boolean>();
  readonly changeTab = output<SessionTab>();

  protected readonly tabEnum = SessionTabEnum;
  /** For a loop in the template, which creates a new pane when another Q&A or poll replaces the current one. */
  protected readonly asList = (id: number | null) => (id ? [id] : []);
  protected readonly tabs = computed(() => enabledTabs(this.session(), this.hasContentTab()));
}
