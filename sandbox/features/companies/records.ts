import type { CustomField, CustomValue } from '@core/api/models/custom-field.model';
import type { CompaniesModuleSettings, Company, CompanyFieldVisibility } from '@features/companies/data/company.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { EMPLOYERS } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { cycle } from '../../platform/random';
import { documentsOf } from '../documents/records';
import { LOCATIONS } from '../maps/locations';
import { COMPANY_GROUPS, EXHIBITORS } from './exhibitors';

/** A company as the sandbox stores it: `representatives` contains the ids of people, not their records. */
export type SandboxCompany = Omit<Company, 'representatives'> & { representatives: number[] };

const STREETS = ['Ropewalk', 'Chandlers Row', 'Tide Mill Lane', 'Customs Wharf', 'Signal Hill'];
const STAND_FIELD_GROUP = { id: 11, key: 'At our stand', order: 0, custom_fields: [] };

function standDetails(companyId: number, details: [key: string, type: CustomField['data_type'], value: string][]) {
  return details.map(([key, data_type, value], order): CustomValue<CustomField> => ({
    content_type: 'company',
    object_id: String(companyId),
    value,
    custom_field: {
      uuid: `stand-${order}`,
      key,
      data_type,
      order,
      display: 'everyone',
      editable: 'admin',
      group: STAND_FIELD_GROUP,
    },
  }));
}

function seedCompany(event: SandboxEvent, company_name: string, index: number): SandboxCompany {
  const id = index + 1;
  const { colour, accent, groups, pitch, demo } = cycle(EXHIBITORS, index);
  const handle = company_name.toLowerCase().replaceAll(' ', '');
  const isPartner = groups.includes('partners');
  const documents = (...ids: number[]) => documentsOf(event).filter((document) => ids.includes(document.id));
  return {
    id,
    company_name,
    logo: pictures(event).logo(company_name, colour),
    background_header: id % 4 === 0 ? null : pictures(event).scene(company_name),
    booth_image: isPartner ? pictures(event).scene(`${company_name} stand`) : null,
    primary_color: accent ? colour : null,
    text_on_primary_color: accent ? '#ffffff' : null,
    accent_color: accent ?? null,
    text_on_accent_color: accent ? '#ffffff' : null,
    about: `<p>${pitch}</p><p>Drop by during any break, or book a meeting with the team.</p>`,
    address: `${id * 7} ${cycle(STREETS, index)}, Harbourside`,
    phone_number: `+44 20 7946 0${900 + id}`,
    email: `hello@${handle}.example`,
    website: `https://${handle}.example`,
    location: groups.includes('mobility') ? [LOCATIONS.expo, LOCATIONS.quay] : [LOCATIONS.expo],
    groups: groups.map((name) => COMPANY_GROUPS[name]),
    // The ids are 12 apart, because `seedPerson` gives every twelfth person the same employer.
    representatives: [28, 40, 52].slice(0, isPartner ? 3 : 2).map((first) => first + index),
    main_representative: 28 + index,
    document_groups: [
      { heading: 'Documents', items: documents(2) },
      { heading: 'Resources', items: isPartner ? documents(3, 4) : [] },
    ],
    socialinfo: ['linkedin', 'instagram', 'youtube'].map((site) => ({
      site,
      info: `https://${site}.example/${handle}`,
    })),
    custom_values: standDetails(id, [
      ['Stand', 'text', `${cycle(['A', 'B', 'C'], index)}${10 + id}`],
      ['Do not miss', 'text', demo],
      ['Case studies', 'url', `https://${handle}.example/cities`],
    ]),
  };
}

/** Ids 1 to 12, in the order of `EMPLOYERS`. The main representatives are the people with the ids 28 to 39. */
export const companiesOf = eventState((event) => EMPLOYERS.map((name, index) => seedCompany(event, name, index)));

export const companyVisibilityOf = eventState((): CompanyFieldVisibility => ({
  company_name: true,
  about: true,
  location: true,
  address: true,
  phone_number: true,
  email: true,
  website: true,
  representatives: true,
  groups: true,
  linkedin: true,
  instagram: true,
  youtube: true,
}));

export const companiesModulesOf = eventState((): (CompaniesModuleSettings & { id: number })[] => [
  {
    id: MODULE_IDS.companies,
    company_display: 'all',
    companies: [],
    company_groups: Object.values(COMPANY_GROUPS).map(({ uuid }) => uuid),
    company_ordering: { order_by: 'field', fields: [{ field: 'company_name', direction: 'ascending' }] },
    companygroup_ordering: { order_by: 'custom', fields: [] },
    view_by: 'companies',
  },
]);
