import type { Company, CompanyListItem } from '@features/companies/data/company.model';
import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { personById } from '../../platform/people';
import { publicPerson } from '../people/records';
import { COMPANY_GROUPS } from './exhibitors';
import { companiesModulesOf, companiesOf, companyVisibilityOf, type SandboxCompany } from './records';

function toListItem(company: SandboxCompany): CompanyListItem {
  const { company_name, location, id, groups, logo, background_header, accent_color, representatives } = company;
  return { company_name, location, id, groups, logo, background_header, accent_color, representatives };
}

export function registerCompanyEndpoints({ api }: Routers): void {
  api.get('/companies/', (c) => c.json(companiesOf(c.var.event).map(toListItem)));
  api.get('/companygroups/', (c) => c.json(Object.values(COMPANY_GROUPS)));
  api.get('/companyvisibility/', (c) => c.json(companyVisibilityOf(c.var.event)));
  api.get('/modules/:id/companies/', (c) => c.json(findByIdOr404(companiesModulesOf(c.var.event), c.req.param('id'))));

  api.get('/companies/:id/', (c) => {
    const company = findByIdOr404(companiesOf(c.var.event), c.req.param('id'));
    const representatives = company.representatives.map((id) => publicPerson(personById(c.var.event, id)));
    return c.json({ ...company, representatives } satisfies Company);
  });
}
