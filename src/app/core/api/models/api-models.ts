// The enumerations in the API's records. The server may also send values that are not listed here.

/** The union of an enumeration's values. */
export type WireValue<Enumeration> = Enumeration[keyof Enumeration];

export const ActionModel = {
  ActionEnum: {
    OPENDIALOG: 'OPEN_DIALOG',
    OPENURL: 'OPEN_URL',
    OPENMODULE: 'OPEN_MODULE',
    AWARDPOINTS: 'AWARD_POINTS',
    COMPLETECHALLENGE: 'COMPLETE_CHALLENGE',
    OPENSESSION: 'OPEN_SESSION',
    OPENPROFILE: 'OPEN_PROFILE',
    OPENCOMPANY: 'OPEN_COMPANY',
    OPENMAP: 'OPEN_MAP',
    OPENDOCUMENT: 'OPEN_DOCUMENT',
    OPENSURVEY: 'OPEN_SURVEY',
    OPENINFOBOOTH: 'OPEN_INFOBOOTH',
    OPENQANDA: 'OPEN_QANDA',
    OPENLIVEPOLL: 'OPEN_LIVE_POLL',
    OPENAGENDAFILTERS: 'OPEN_AGENDA_FILTERS',
    OPENRONDELOROOM: 'OPEN_RONDELO_ROOM',
    OPENBADGE: 'OPEN_BADGE',
  },
} as const;

export const AlertTypeEnum = { Notify: 'notify', Popup: 'popup', Persistent: 'persistent', Fading: 'fading' } as const;

export const AppModel = {
  LanguageEnum: {
    En: 'en',
    Fr: 'fr',
    De: 'de',
    Pl: 'pl',
    Pt: 'pt',
    Es: 'es',
    Ru: 'ru',
    Ar: 'ar',
    Th: 'th',
    Sv: 'sv',
    Ja: 'ja',
    Ko: 'ko',
    ZhHans: 'zh-hans',
    ZhHant: 'zh-hant',
  },
  PrivacyEnum: { Public: 'public', Private: 'private', Secure: 'secure' },
  MfaSecurityEnum: { Password: 'password', Email: 'email', Authenticator: 'authenticator', Hide: 'hide' },
} as const;

export const ModuleModel = {
  TypeEnum: {
    Agenda: 'agenda',
    Document: 'document',
    Feed: 'feed',
    Map: 'map',
    Directlink: 'directlink',
    Html: 'html',
    Infobooth: 'infobooth',
    Widget: 'widget',
    Survey: 'survey',
    People: 'people',
    Companies: 'companies',
    Livepolling: 'livepolling',
    Socialmedia: 'socialmedia',
    Qanda: 'qanda',
    Challenge: 'challenge',
    Iframe: 'iframe',
    Portal: 'portal',
  },
  IconToggleEnum: { None: 'none', Text: 'text', Img: 'img' },
  DefaultViewEnum: { List: 'list', Grid: 'grid' },
} as const;

export const MenuStyleEnum = { Sidebar: 'sidebar', Tabbar: 'tabs' } as const;

export const NotificationPreferenceEnum = {
  noNotifications: 'no_notifications',
  silentNotifications: 'silent_notifications',
  soundNotifications: 'sound_notifications',
} as const;

export const ObserverModel = {
  EventTypeEnum: {
    CHOICEPOLLRESPONSE: 'CHOICE_POLL_RESPONSE',
    TEXTPOLLRESPONSE: 'TEXT_POLL_RESPONSE',
    RATINGPOLLRESPONSE: 'RATING_POLL_RESPONSE',
    POLLRESPONSE: 'POLL_RESPONSE',
    PROFILEPICTUREUPLOADED: 'PROFILE_PICTURE_UPLOADED',
  },
} as const;

export const OrderingModel = { OrderByEnum: { Field: 'field', Custom: 'custom' } } as const;

export const DirectionModel = { DirectionEnum: { Ascending: 'ascending', Descending: 'descending' } } as const;

export const CompaniesSettingsModel = {
  OrderToggleEnum: { Alpha: 'alpha', ManualCompanygroups: 'manual_companygroups', ManualCompany: 'manual_company' },
  CompanyDisplayEnum: { All: 'all', Groups: 'groups', Company: 'company' },
  ViewByEnum: { Companies: 'companies', Groups: 'groups' },
} as const;

export const CustomFieldModel = {
  DisplayEnum: { Hidden: 'hidden', Everyone: 'everyone', Person: 'person' },
  EditableEnum: { Admin: 'admin', Person: 'person' },
} as const;

export const IconToggleModel = { IconToggleEnum: { Img: 'img', Icon: 'icon' } } as const;

export const InfoboothModel = { InfoboothToggleEnum: { Infobooth: 'infobooth', Actions: 'actions' } } as const;

export const LocationResourceTypeEnum = {
  locationMap: 'LocationMap',
  pindrop: 'Pindrop',
  staticText: 'StaticText',
} as const;

export const MapModel = { MapTypeEnum: { Img: 'img', Gmap: 'gmap' } } as const;

export const ModerationModel = { ModerationEnum: { Pending: 'pending', Accepted: 'accepted' } } as const;

export const PollModel = { PollTypeEnum: { Text: 'text', Choice: 'choice', Rating: 'rating' } } as const;

export const QandaModel = { DisplayOrderEnum: { Date: 'date', Votes: 'votes' } } as const;

export const SessionModel = {
  PrivacyEnum: { Public: 'public', Anonymize: 'anonymize', Moderated: 'moderated' },
  CoverToggleEnum: { CoverImage: 'cover_image', CoverColour: 'cover_colour', ImageUrl: 'image_url', None: 'none' },
  VideoCallDisplayEnum: { Embedded: 'embedded', NewTab: 'new_tab' },
} as const;
