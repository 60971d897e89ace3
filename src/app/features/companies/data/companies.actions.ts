import type { Location } from '@features/maps/data/location.model';
import type { ContactablePerson } from '@features/people/data/person.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type {
  CompaniesModuleSettings,
  CompaniesViewMode,
  Company,
  CompanyFieldVisibility,
  CompanyGroup,
  CompanyListItem,
} from './company.model';

export interface CompanyListData {
  companies: CompanyListItem[];
  companiesModule: CompaniesModuleSettings;
  companyFieldVisibility: CompanyFieldVisibility;
}

export interface CompanyDetailData {
  company: Company;
  companyFieldVisibility: CompanyFieldVisibility;
}

export const CompaniesListPageActions = createActionGroup({
  source: 'Companies List Page',
  events: {
    'Enter Page': props<{ moduleId: number }>(),
    'Leave page': emptyProps(),
    'Refresh Page Data': props<{ moduleId: number }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Select Company': props<{ companyId: number }>(),
    'Select Company Group': props<{ moduleId: number; companyGroupUuid: string }>(),
    'View Mode': props<{ viewMode: CompaniesViewMode }>(),
  },
});

export const CompanyGroupListPageActions = createActionGroup({
  source: 'Company Group List Page',
  events: {
    'Enter Page': props<{ moduleId: number; companyGroupId: string }>(),
    'Leave Page': emptyProps(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Refresh Page Data': props<{ moduleId: number }>(),
    'Select Company': props<{ companyId: number }>(),
  },
});

export const CompanyDetailPageActions = createActionGroup({
  source: 'Company Detail Page',
  events: {
    'Enter Page': props<{ companyId: number }>(),
    'Leave Page': emptyProps(),
    'Open Address': emptyProps(),
    'Main Representative Chat': emptyProps(),
    'Open Document': props<{ documentId: number; documentLink: string }>(),
    'View Representative': props<{ personId: number }>(),
    'Message Representative': props<{ personId: number }>(),
    'Call Representative': props<{ person: ContactablePerson }>(),
    'Open Location': props<{ location: Location }>(),
    'Schedule Meeting With Company': emptyProps(),
    'Open Exchange Business Card Modal': emptyProps(),
  },
});

export const CompaniesApiActions = createActionGroup({
  source: 'Companies Api',
  events: {
    'Get Companies List Page Data Success': props<CompanyListData & { companyGroups: CompanyGroup[] }>(),
    'Get Companies List Page Data Failure': props<{ error: unknown }>(),
    'Get Company Group List Page Data Success': props<CompanyListData>(),
    'Get Company Group List Page Data Failure': props<{ error: unknown }>(),
    'Get Company Detail Page Data Success': props<CompanyDetailData>(),
    'Get Company Detail Page Data Failure': props<{ error: unknown }>(),
    'Get Bookable Representatives Success': props<{ isBookable: boolean }>(),
    'Get Bookable Representatives Failure': props<{ error: unknown }>(),
  },
});
