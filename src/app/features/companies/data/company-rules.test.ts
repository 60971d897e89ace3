import type { AppTheme } from '@core/app/app-settings.model';
import { describe, expect, it } from 'vitest';
import { companyActionButtons, type CompanyActionContext } from './company-action-buttons';
import { shownFields } from './company-fields';
import { getFilteredSortedCompanies, getFilteredSortedCompanyGroups } from './company-filters';
import { companyPalette } from './company-palette';
import type { CompaniesModuleSettings, Company, CompanyListItem } from './company.model';

describe('a companies module', () => {
  const companyGroups = ['Water', 'Energy', 'Empty'].map((label) => ({ uuid: label.toLowerCase(), label }));
  const companies = ['canal', 'Battery', 'aqueduct'].map(
    (company_name, id) => ({ id, company_name, groups: [companyGroups[id % 2]] }) as CompanyListItem,
  );
  const custom = { order_by: 'custom', fields: [] } satisfies CompaniesModuleSettings['company_ordering'];

  it.each<[Partial<CompaniesModuleSettings>, object, string, string]>([
    [{ companies: [1, 0], company_groups: ['water'] }, {}, 'aqueduct,Battery,canal', 'Energy,Empty,Water'],
    [{ company_display: 'company', companies: [2, 0] }, {}, 'aqueduct,canal', 'Water'],
    [{ company_display: 'groups', company_groups: ['empty', 'energy'] }, {}, 'Battery', 'Empty,Energy'],
    [{}, { searchTerm: 'TER' }, 'Battery', 'Water'],
    [{}, { groupId: 'water' }, 'canal,aqueduct', 'Water,Energy,Empty'],
  ])(
    'lists companies and groups in order, for the settings %j and %j',
    (settings, filters, expectedCompanies, expectedGroups) => {
      const companiesModule: CompaniesModuleSettings = {
        company_display: 'all',
        companies: [],
        company_groups: [],
        company_ordering: custom,
        companygroup_ordering: custom,
        view_by: 'companies',
        ...settings,
      };
      const listing = { companies, companyGroups, companiesModule, ...filters };
      expect(
        getFilteredSortedCompanies(listing)
          .map(({ company_name }) => company_name)
          .join(),
      ).toBe(expectedCompanies);
      expect(
        getFilteredSortedCompanyGroups(listing)
          .map(({ label }) => label)
          .join(),
      ).toBe(expectedGroups);
    },
  );
});

it('shownFields returns only fields that the event shows and that aren’t empty', () => {
  const company = { company_name: 'Veloway', email: 'hello@veloway.example', about: '', address: null, groups: [] };
  const visibility = { company_name: true, email: false, about: true, address: true, groups: true };
  expect(shownFields(company, visibility)).toEqual({ company_name: 'Veloway' });
});

describe("a company's buttons", () => {
  const me = {
    id: 1,
    chat_enabled: true,
    meeting_booking_enabled: true,
    meeting_booking_allowed: true,
    business_cards_enabled: true,
    can_exchange_business_cards: true,
  };
  const app = { can_chat: false, enable_delegate_video_calls: false, mbookings_enabled: true };

  it.each<[Partial<Company>, Partial<CompanyActionContext>, string]>([
    [{}, {}, 'email message phone event badge'],
    [{}, { me: undefined }, 'email phone'],
    [{ main_representative: 1 }, {}, 'email phone event badge'],
    [{ main_representative: null }, {}, 'email phone event'],
    [{}, { me: { id: 1, business_cards_enabled: true } }, 'email phone'],
    [{}, { me: { ...me, meeting_booking_allowed: false } }, 'email message phone badge'],
    [{ representatives: [] }, {}, 'email message phone badge'],
    [{}, { isBookable: undefined }, 'email message phone (event) badge'],
    [{}, { isBookable: false }, 'email message phone badge'],
    [{}, { meetingConfig: { delegate_to_exhibitor: false } }, 'email message phone badge'],
    [{}, { app: { ...app, mbookings_enabled: false } }, 'email message phone badge'],
  ])('for the company %j and the context %j', (company, context, icons) => {
    const buttons = companyActionButtons(
      { main_representative: 2, representatives: [{ id: 2, first_name: 'Tom', last_name: 'Lindqvist' }], ...company },
      { email: 'hello@veloway.example', phone_number: '123' },
      { me, app, meetingConfig: { delegate_to_exhibitor: true }, isBookable: true, ...context },
    );
    expect(buttons.map(({ icon, isPlaceholder }) => (isPlaceholder ? `(${icon})` : icon)).join(' ')).toBe(icons);
  });
});

it('companyPalette ignores a colour that has no text colour', () => {
  const company = { primary_color: 'red', accent_color: 'navy', text_on_accent_color: 'white' } as Company;
  const palette = companyPalette(company, { list_item_background_color: '#222' } as AppTheme);
  expect(palette['--pv-accent-color']).toBe('#000080');
  expect(palette['--pv-accent-on-card']).toBe('#9999CC');
  expect(palette).not.toHaveProperty('--pv-primary-color');
});
