import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { buildDisplayedCustomFields, hasVisibleContent } from '@features/people/data/displayed-custom-fields';
import { createSelector } from '@ngrx/store';
import { companiesFeature } from './companies.reducer';
import { companyActionButtons } from './company-action-buttons';
import { shownFields } from './company-fields';
import { getFilteredSortedCompanies, getFilteredSortedCompanyGroups } from './company-filters';

const { selectCompaniesListPage, selectCompanyGroupListPage, selectCompanyDetailPage } = companiesFeature;

const selectCompany = createSelector(selectCompanyDetailPage, (page) => page.company);
const selectVisibility = createSelector(selectCompanyDetailPage, (page) => page.companyFieldVisibility);

const selectDetail = createSelector(selectCompany, selectVisibility, (company, visibility) => {
  if (!company) return undefined;
  const shown = shownFields(company, visibility);
  const socialInfo = company.socialinfo.filter(({ site }) => visibility?.[site]);
  return {
    company,
    shown,
    socialInfo,
    customFields: buildDisplayedCustomFields(company.custom_values, false).filter(hasVisibleContent),
    isDoubleColumn: [shown.representatives, shown.address, shown.groups, socialInfo, company.document_groups].some(
      (part) => part?.length,
    ),
  };
});

export const CompaniesSelectors = {
  selectListView: createSelector(selectCompaniesListPage, (page) => ({
    status: page.status,
    viewMode: page.viewMode,
    fieldVisibility: page.companyFieldVisibility,
    companies: getFilteredSortedCompanies(page),
    companyGroups: getFilteredSortedCompanyGroups(page),
  })),
  selectGroupListView: createSelector(selectCompanyGroupListPage, (page) => ({
    status: page.status,
    fieldVisibility: page.companyFieldVisibility,
    companies: getFilteredSortedCompanies(page),
  })),
  selectDetailStatus: createSelector(selectCompanyDetailPage, (page) => page.status),
  selectCompany,
  selectDetail,
  selectTitle: createSelector(selectCompany, (company) => company?.company_name),
  selectActionButtons: createSelector(
    selectDetail,
    selectCompanyDetailPage,
    AuthenticationSelectors.selectAuthenticatedPerson,
    AppCoreSelectors.selectAppSettings,
    globalSettingsFeature.selectMeetingBookingConfig,
    (detail, { isBookable }, me, app, meetingConfig) =>
      detail ? companyActionButtons(detail.company, detail.shown, { me, app, meetingConfig, isBookable }) : [],
  ),
};
