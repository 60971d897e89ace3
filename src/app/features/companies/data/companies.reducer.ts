import { listSearched, loadFailed, refreshStarted } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { combineReducers, createFeature, createReducer, on } from '@ngrx/store';
import {
  CompaniesApiActions,
  CompaniesListPageActions,
  CompanyDetailPageActions,
  CompanyGroupListPageActions,
  type CompanyDetailData,
  type CompanyListData,
} from './companies.actions';
import type { CompaniesViewMode, CompanyGroup } from './company.model';

interface ListPageState extends Partial<CompanyListData> {
  status: LoadStatus;
  searchTerm: string;
}

interface CompaniesListPageState extends ListPageState {
  companyGroups?: CompanyGroup[];
  viewMode?: CompaniesViewMode;
}

interface CompanyGroupListPageState extends ListPageState {
  groupId?: string;
}

interface CompanyDetailPageState extends Partial<CompanyDetailData> {
  status: LoadStatus;
  /** Whether a meeting with one of the company's representatives can be booked. */
  isBookable?: boolean;
}

const initialList: ListPageState = { status: 'loading', searchTerm: '' };
const initialDetail: CompanyDetailPageState = { status: 'loading' };

const companiesListPage = createReducer<CompaniesListPageState>(
  initialList,
  on(CompaniesListPageActions.enterPage, CompaniesListPageActions.leavePage, () => initialList),
  on(CompaniesListPageActions.refreshPageData, refreshStarted),
  on(CompaniesListPageActions.submitSearch, listSearched),
  on(CompaniesListPageActions.viewMode, (state, { viewMode }) => ({ ...state, viewMode })),
  on(CompaniesApiActions.getCompaniesListPageDataSuccess, (state, { type, ...data }) => ({
    ...state,
    ...data,
    status: 'loaded',
    viewMode: state.viewMode ?? data.companiesModule.view_by,
  })),
  on(CompaniesApiActions.getCompaniesListPageDataFailure, loadFailed),
);

const companyGroupListPage = createReducer<CompanyGroupListPageState>(
  initialList,
  on(CompanyGroupListPageActions.enterPage, (_, { companyGroupId }) => ({ ...initialList, groupId: companyGroupId })),
  on(CompanyGroupListPageActions.leavePage, () => initialList),
  on(CompanyGroupListPageActions.refreshPageData, refreshStarted),
  on(CompanyGroupListPageActions.submitSearch, listSearched),
  on(CompaniesApiActions.getCompanyGroupListPageDataSuccess, (state, { type, ...data }) => ({
    ...state,
    ...data,
    status: 'loaded',
  })),
  on(CompaniesApiActions.getCompanyGroupListPageDataFailure, loadFailed),
);

const companyDetailPage = createReducer(
  initialDetail,
  on(CompanyDetailPageActions.enterPage, CompanyDetailPageActions.leavePage, () => initialDetail),
  on(CompaniesApiActions.getCompanyDetailPageDataSuccess, (_, { type, ...data }) => ({ ...data, status: 'loaded' })),
  on(CompaniesApiActions.getCompanyDetailPageDataFailure, loadFailed),
  on(CompaniesApiActions.getBookableRepresentativesSuccess, (state, { isBookable }) => ({ ...state, isBookable })),
  on(CompaniesApiActions.getBookableRepresentativesFailure, (state) => ({ ...state, isBookable: false })),
);

const reducer = combineReducers({ companiesListPage, companyGroupListPage, companyDetailPage });

export const companiesFeature = createFeature({ name: 'companies', reducer });
