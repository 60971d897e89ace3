import type { PersonActionContext } from '@features/people/data/person-action-rules';
import type { ActionPopoverType } from '@shared/action-popover/action-popover.model';
import type { ShownFields } from './company-fields';
import type { Company } from './company.model';

export const CompanyActionButtonEnum = {
  phoneNumber: 0,
  email: 1,
  mainRepresentativeChat: 2,
  website: 3,
  scheduleMeeting: 4,
  leaveBusinessCard: 5,
} as const;
export type CompanyActionButtonEnum = (typeof CompanyActionButtonEnum)[keyof typeof CompanyActionButtonEnum];

export interface CompanyActionButton {
  type: CompanyActionButtonEnum;
  /** A translation key. */
  text: string;
  icon: string;
  /** The contact detail that the button shows in a popover. Such a button has no other action. */
  popover?: { type: ActionPopoverType; content: string };
  /**
   * Set while a request checks whether the button is available. The button is then invisible, but takes up its space,
   * to prevent a layout shift.
   */
  isPlaceholder?: boolean;
}

export interface CompanyActionContext extends Pick<PersonActionContext, 'me' | 'app'> {
  meetingConfig: { delegate_to_exhibitor: boolean } | null | undefined;
  isBookable: boolean | undefined;
}

/**
 * Returns the buttons of a company's page. Unlike on a person's page, chat and business cards depend only on the user's
 * own settings, not on the settings of the event or of the other person.
 */
export function companyActionButtons(
  { main_representative, representatives }: Pick<Company, 'main_representative' | 'representatives'>,
  { email, website, phone_number }: ShownFields,
  { me, app, meetingConfig, isBookable }: CompanyActionContext,
): CompanyActionButton[] {
  const Type = CompanyActionButtonEnum;
  const canChat = !!main_representative && !!me?.chat_enabled && me.id !== main_representative;
  const canMeet =
    !!app?.mbookings_enabled &&
    !!meetingConfig?.delegate_to_exhibitor &&
    !!me?.meeting_booking_enabled &&
    !!me.meeting_booking_allowed &&
    isBookable !== false &&
    representatives.length > 0;
  const canLeaveCard = !!main_representative && !!me?.business_cards_enabled && !!me.can_exchange_business_cards;

  const buttons: (CompanyActionButton | false)[] = [
    !!email && {
      type: Type.email,
      text: 'COMPANIES_COMPANY_BUTTONS_EMAIL',
      icon: 'email',
      popover: { type: 'email', content: email },
    },
    canChat && { type: Type.mainRepresentativeChat, text: 'COMPANIES_COMPANY_BUTTONS_CHAT', icon: 'message' },
    !!website && {
      type: Type.website,
      text: 'COMPANIES_COMPANY_BUTTONS_WEBSITE',
      icon: 'language',
      popover: { type: 'website', content: website },
    },
    !!phone_number && {
      type: Type.phoneNumber,
      text: 'COMPANIES_COMPANY_BUTTONS_PHONE_NUMBER',
      icon: 'phone',
      popover: { type: 'phone', content: phone_number },
    },
    canMeet && {
      type: Type.scheduleMeeting,
      text: 'COMPANIES_COMPANY_BUTTONS_MEETING',
      icon: 'event',
      isPlaceholder: isBookable === undefined,
    },
    canLeaveCard && { type: Type.leaveBusinessCard, text: 'COMPANIES_COMPANY_BUTTONS_BUSINESS_CARD', icon: 'badge' },
  ];
  return buttons.filter((button) => button !== false);
}
