import { SessionTabEnum, type SessionTab } from '@features/session-content/ui/session-tab.model';
import type { AbstractSubmission } from './abstract.model';

/** The tabs that a submission enables, in the order of the bar. */
export function engagementTabs(submission: AbstractSubmission): SessionTab[] {
  const switches: [SessionTab, unknown][] = [
    [SessionTabEnum.Chat, submission.chat_enabled],
    [SessionTabEnum.Qanda, submission.qanda],
    [SessionTabEnum.Polls, submission.livepoll],
    [SessionTabEnum.Feedback, submission.feedbackpoll],
    [SessionTabEnum.Notes, submission.notes_enabled],
  ];
  return switches.filter(([, isOn]) => isOn).map(([tab]) => tab);
}
