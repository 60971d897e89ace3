import { CompaniesSettingsModel } from '@core/api/models/api-models';
import { orderItems } from '@core/api/models/order-items';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import type { CompaniesModuleSettings, CompanyGroup, CompanyListItem } from './company.model';

const Display = CompaniesSettingsModel.CompanyDisplayEnum;

interface Listing {
  companiesModule?: CompaniesModuleSettings;
  companies?: CompanyListItem[];
  companyGroups?: CompanyGroup[];
  searchTerm?: string;
  /** If set, only this group's companies are listed. */
  groupId?: string;
}

export function getFilteredSortedCompanies({
  companiesModule: module,
  companies = [],
  searchTerm,
  groupId,
}: Listing): CompanyListItem[] {
  if (!module) return [];
  const visibleCompanies = companies.filter(
    (company) => isInModule(company, module) && (!groupId || isInGroup(company, groupId)),
  );
  return orderItems(
    filterItemsByTerm(visibleCompanies, searchTerm, ['company_name']),
    module.company_ordering,
    module.companies,
  );
}

export function getFilteredSortedCompanyGroups({
  companiesModule: module,
  companies = [],
  companyGroups = [],
  searchTerm,
}: Listing): CompanyGroup[] {
  if (!module) return [];
  const visibleGroups = companyGroups.filter(({ uuid }) => {
    if (module.company_display === Display.Groups) return module.company_groups.includes(uuid);
    return (
      module.company_display === Display.All ||
      companies.some((company) => isInGroup(company, uuid) && isInModule(company, module))
    );
  });
  return orderItems(
    filterItemsByTerm(visibleGroups, searchTerm, ['label']),
    module.companygroup_ordering,
    module.company_groups,
    ({ uuid }) => uuid,
  );
}

function isInModule(company: CompanyListItem, module: CompaniesModuleSettings): boolean {
  if (module.company_display === Display.Company) return module.companies.includes(company.id);
  return module.company_display === Display.All || module.company_groups.some((uuid) => isInGroup(company, uuid));
}

function isInGroup({ groups }: CompanyListItem, groupId: string): boolean {
  return groups.some(({ uuid }) => uuid === groupId);
}
