import { SessionTabEnum, type SessionTab } from './session-tab.model';

/** The fields that enable the tabs. A session's feedback tab depends on `survey`, and a poster's on `feedbackpoll`. */
type Switch = 'chat_enabled' | 'qanda' | 'livepoll' | 'survey' | 'feedbackpoll' | 'notes_enabled';

/**
 * Returns the tabs that the organiser has enabled, in display order. `hasContentTab` adds a tab for the content, but
 * only if there are other tabs.
 */
export function enabledTabs(record: Partial<Record<Switch, unknown>>, hasContentTab = false): SessionTab[] {
  const switches: [SessionTab, unknown][] = [
    [SessionTabEnum.Chat, record.chat_enabled],
    [SessionTabEnum.Qanda, record.qanda],
    [SessionTabEnum.Polls, record.livepoll],
    [SessionTabEnum.Feedback, record.survey ?? record.feedbackpoll],
    [SessionTabEnum.Notes, record.notes_enabled],
  ];
  const tabs = switches.filter(([, isOn]) => isOn).map(([tab]) => tab);
  return tabs.length > 0 && hasContentTab ? [SessionTabEnum.Content, ...tabs] : tabs;
}
