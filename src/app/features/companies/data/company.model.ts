import type { CompaniesSettingsModel, WireValue } from '@core/api/models/api-models';
import type { CustomField, CustomValue } from '@core/api/models/custom-field.model';
import type { Document } from '@core/api/models/document.model';
import type { OrderingConfig } from '@core/api/models/ordering.model';
import type { SocialInfo } from '@core/api/models/social-info.model';
import type { Location } from '@features/maps/data/location.model';
import type { ContactablePerson } from '@features/people/data/person.model';

export interface CompanyGroup {
  uuid: string;
  label: string;
}

export interface CompanyListItem {
  id: number;
  company_name: string;
  /** All of the company's locations, despite the singular name. */
  location: Location[] | null;
  groups: CompanyGroup[];
  logo: string | null;
  background_header: string | null;
  accent_color: string | null;
  /** Use only the length: in a list, the server doesn't expand these records. */
  representatives: unknown[];
}

export interface CompanyDocumentGroup {
  /** "Documents", "Resources" or "Downloads". */
  heading: string;
  items: Document[];
}

export interface Company extends CompanyListItem {
  booth_image: string | null;
  primary_color: string | null;
  text_on_primary_color: string | null;
  text_on_accent_color: string | null;
  /** HTML. */
  about: string;
  address: string;
  phone_number: string;
  email: string;
  website: string;
  representatives: ContactablePerson[];
  /** The id of the person who gets the company's chats and business cards. */
  main_representative: number | null;
  document_groups: CompanyDocumentGroup[];
  socialinfo: Pick<SocialInfo, 'site' | 'info'>[];
  custom_values: CustomValue<CustomField | null>[];
}

/** Whether the event shows a company's field or social network, keyed by the name of the field or network. */
export type CompanyFieldVisibility = Partial<Record<string, boolean>>;

export type CompaniesViewMode = WireValue<typeof CompaniesSettingsModel.ViewByEnum>;

export interface CompaniesModuleSettings {
  company_display: WireValue<typeof CompaniesSettingsModel.CompanyDisplayEnum>;
  /** The ids of the selected companies, in the organiser's order. */
  companies: number[];
  /** The uuids of the selected groups, in the organiser's order. */
  company_groups: string[];
  company_ordering: OrderingConfig;
  companygroup_ordering: OrderingConfig;
  view_by: CompaniesViewMode;
}
