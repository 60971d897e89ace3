import { Component, computed, input, output } from '@angular/core';
import { SurveyComponent } from '@features/engagement/surveys/ui/survey.component';
import { enabledTabs } from '@features/session-layout/ui/enabled-tabs';
import { SessionTabBarComponent } from '@features/session-layout/ui/session-tab-bar.component';
import { SessionTabEnum, type SessionTab } from '@features/session-layout/ui/session-tab.model';
import { TranslatePipe } from '@ngx-translate/core';
import type { AbstractSubmission } from '../data/abstract.model';

const TAB_LABELS: Record<SessionTab, string> = {
  [SessionTabEnum.Content]: 'ABSTRACTS_ENGAGEMENT_CONTENT_TAB_HEADER',
  [SessionTabEnum.Chat]: 'ABSTRACTS_ENGAGEMENT_CHAT_TAB_HEADER',
  [SessionTabEnum.Qanda]: 'ABSTRACTS_ENGAGEMENT_QANDA_TAB_HEADER',
  [SessionTabEnum.Polls]: 'ABSTRACTS_ENGAGEMENT_POLL_TAB_HEADER',
  [SessionTabEnum.Feedback]: 'ABSTRACTS_ENGAGEMENT_FEEDBACK_TAB_HEADER',
  [SessionTabEnum.Notes]: 'ABSTRACTS_ENGAGEMENT_NOTES_TAB_HEADER',
};

/**
 * The tab bar and the current panel. Only the Feedback panel has content. The other panels are empty or show a notice.
 */
@Component({
  selector: 'pv-abstract-detail-tabs',
  imports: [SessionTabBarComponent, SurveyComponent, TranslatePipe],
  template: `
    @if (tabs().length) {
      <pv-session-tab-bar
        label="ABSTRACTS_ENGAGEMENT_TABS"
        [tabs]="tabs()"
        [tabLabels]="tabLabels"
        [currentTab]="currentTab()"
        (changeTab)="changeTab.emit($event)"
      />
    }
    @if (currentTab() !== tabEnum.Content) {
      <div role="tabpanel" tabindex="0" [attr.aria-label]="tabLabels[currentTab()] | translate">
        @if (notice(); as notice) {
          <p class="pv-muted">{{ notice | translate }}</p>
        } @else if (currentTab() === tabEnum.Feedback && submission().feedbackpoll; as pollGroupId) {
          <pv-survey [pollGroupId]="pollGroupId" [showCompleteButton]="false" />
        }
      </div>
    }
  `,
  styles: `
    :host,
    [role='tabpanel'] {
      position: relative;
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
    }

    [role='tabpanel'] {
      overflow-y: auto;
      outline-offset: -2px;
      background: var(--pv-background-color);
      scrollbar-width: thin;
    }

    p {
      margin: auto;
      padding: var(--pv-space-6);
      text-align: center;
    }
  `,
})
export class AbstractDetailTabsComponent {
  readonly submission = input.required<AbstractSubmission>();
  readonly currentTab = input.required<SessionTab>();
  readonly isLoggedIn = input.required<boolean>();
  /** Adds a tab for the poster's content. Set if there is no room for the content next to the tabs. */
  readonly hasContentTab = input.required<boolean>();
  readonly changeTab = output<SessionTab>();

  protected readonly tabEnum = SessionTabEnum;
  protected readonly tabLabels = TAB_LABELS;

  protected readonly tabs = computed(() => enabledTabs(this.submission(), this.hasContentTab()));

  protected readonly notice = computed(() => {
    const { qanda, livepoll, feedbackpoll } = this.submission();
    return {
      [SessionTabEnum.Content]: false,
      [SessionTabEnum.Chat]: !this.isLoggedIn() && 'ABSTRACTS_ENGAGEMENT_CHAT_TAB_NOT_AUTHED',
      [SessionTabEnum.Qanda]: !qanda && 'ABSTRACTS_ENGAGEMENT_QANDA_TAB_EMPTY',
      [SessionTabEnum.Polls]: !livepoll && 'ABSTRACTS_ENGAGEMENT_POLL_TAB_EMPTY',
      [SessionTabEnum.Feedback]: !feedbackpoll && 'ABSTRACTS_ENGAGEMENT_FEEDBACK_TAB_EMPTY',
      [SessionTabEnum.Notes]: !this.isLoggedIn() && 'ABSTRACTS_ENGAGEMENT_NOTES_TAB_NOT_AUTHED',
    }[this.currentTab()] as string | false;
  });
}
