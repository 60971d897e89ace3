import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { modulePath } from '@core/api/http/module-path';
import type {
  CompaniesModuleSettings,
  Company,
  CompanyFieldVisibility,
  CompanyGroup,
  CompanyListItem,
} from './company.model';

const LIST_QUERY = {
  expand: 'location,groups',
  fields: 'company_name,location,id,groups,logo,background_header,accent_color,representatives',
};

@Service()
export class CompaniesApiService {
  private readonly api = inject(ApiClient);

  getCompany(appName: string, companyId: number) {
    return this.api.get<Company>(appName, apiPath`/companies/${companyId}/`, { expand: '~all' });
  }

  getCompanies(appName: string) {
    return this.api.get<CompanyListItem[]>(appName, apiPath`/companies/`, LIST_QUERY);
  }

  getCompaniesModule(appName: string, moduleId: number) {
    return this.api.get<CompaniesModuleSettings>(appName, modulePath('companies', moduleId));
  }

  getCompanyGroups(appName: string) {
    return this.api.get<CompanyGroup[]>(appName, apiPath`/companygroups/`);
  }

  getCompanyFieldVisibility(appName: string) {
    return this.api.get<CompanyFieldVisibility>(appName, apiPath`/companyvisibility/`);
  }
}
