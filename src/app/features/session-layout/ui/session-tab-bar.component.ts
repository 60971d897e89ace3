import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SessionTabEnum, type SessionTab } from './session-tab.model';

const BUTTONS: Record<SessionTab, { icon: string; label: string }> = {
  [SessionTabEnum.Content]: { icon: 'info', label: 'AGENDA_SESSION_CONTENT_TAB_HEADER' },
  [SessionTabEnum.Chat]: { icon: 'chat', label: 'AGENDA_SESSION_CHAT_TAB_HEADER' },
  [SessionTabEnum.Qanda]: { icon: 'question_answer', label: 'AGENDA_SESSION_QANDA_TAB_HEADER' },
  [SessionTabEnum.Polls]: { icon: 'poll', label: 'AGENDA_SESSION_POLL_TAB_HEADER' },
  [SessionTabEnum.Feedback]: { icon: 'feedback', label: 'AGENDA_SESSION_FEEDBACK_TAB_HEADER' },
  [SessionTabEnum.Notes]: { icon: 'book', label: 'AGENDA_SESSION_NOTES_TAB_HEADER' },
};

/** The row of tab buttons, without the tabs' content. The arrow keys move the focus. Enter or Space selects a tab. */
@Component({
  selector: 'pv-session-tab-bar',
  imports: [TranslatePipe],
  template: `
    <div role="tablist" [attr.aria-label]="label() | translate">
      @for (tab of tabs(); track tab) {
        <button
          type="button"
          role="tab"
          [attr.aria-selected]="tab === currentTab()"
          [tabIndex]="tab === currentTab() ? 0 : -1"
          (click)="changeTab.emit(tab)"
          (keydown.arrowleft)="moveFocus($event, -1)"
          (keydown.arrowright)="moveFocus($event, 1)"
        >
          <span class="material-icons-outlined" aria-hidden="true">{{ buttons[tab].icon }}</span>
          <span class="label">
            {{ tabLabels()[tab] ?? buttons[tab].label | translate }}
            @if (tabNotifications().includes(tab)) {
              <span
                class="dot"
                role="img"
                animate.enter="pv-fade-in"
                animate.leave="dot--leaving"
                [attr.aria-label]="'AGENDA_SESSION_TAB_NEW_ACTIVITY' | translate"
              ></span>
            }
          </span>
        </button>
      }
    </div>
  `,
  styleUrl: './session-tab-bar.component.scss',
})
export class SessionTabBarComponent {
  readonly tabs = input.required<readonly SessionTab[]>();
  readonly currentTab = input.required<SessionTab | null | undefined>();
  readonly tabNotifications = input<readonly SessionTab[]>([]);
  readonly label = input('AGENDA_ARIA_LABEL_PANEL_LIVESTREAM_INTERACTIONS_TABS');
  /** Translation keys that replace the default labels. */
  readonly tabLabels = input<Partial<Record<SessionTab, string>>>({});
  readonly changeTab = output<SessionTab>();

  protected readonly buttons = BUTTONS;

  protected moveFocus(event: Event, stepsRight: number): void {
    const button = event.currentTarget as HTMLElement;
    const row = [...(button.parentElement?.querySelectorAll('button') ?? [])] as HTMLElement[];
    const step = getComputedStyle(button).direction === 'rtl' ? -stepsRight : stepsRight;
    row.at((row.indexOf(button) + step) % row.length)?.focus();
  }
}
