import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { cardStyles } from '@shared/business-card/card-styles';
import { cardTexts } from '@shared/business-card/card-texts';
import { expect, it } from 'vitest';
import { getQrData } from './badges/data/badge-qr-data';
import { designToSave, generateEditForm } from './my-cards/data/edit-form';

const DESIGN: BusinessCardDesign = {
  background: 'navy',
  custom_background: '',
  custom_card_color: '',
  custom_text_color: '',
  company_logo: '',
  profile_fields: ['first_name'],
  social_fields: ['twitter'],
};

it.each<[Partial<BusinessCardDesign>, string, string]>([
  [{}, 'url("assets/images/business-cards/navy.svg")', '#2f2f2f'],
  [{ custom_background: '/mine.png' }, 'url("/mine.png")', '#2f2f2f'],
  [{ custom_background: '/mine.png', custom_card_color: '#36c' }, 'none', '#36c'],
  [{ custom_card_color: 'red url(//spy.example)' }, 'none', '#2f2f2f'],
  [{ background: 'a"), url("//spy.example' }, 'url("a\\22 ), url(\\22 //spy.example")', '#2f2f2f'],
  [{ background: 'app' }, 'none', '#2f2f2f'],
  [{ background: null, custom_text_color: 'black' }, 'none', 'var(--pv-card-background)'],
])('a card with %j gets the background image %s and colour %s', (design, image, color) => {
  expect(cardStyles({ ...DESIGN, ...design }, null)).toMatchObject({
    'background-image': image,
    'background-color': color,
  });
});

it('a card shows only selected fields that are filled in, in a fixed order', () => {
  const person = {
    id: 1,
    title: 'Dr',
    first_name: 'Alexandra',
    last_name: 'Montgomery-Smith',
    pronouns: 'she/her',
    company: '',
    phone: '1',
    email: 'a@b.example',
    website: 'https://b.example',
  };
  const selectedFields = ['website', 'email', 'company', 'pronouns', 'last_name', 'first_name'];

  expect(cardTexts(person, selectedFields)).toEqual({
    name: 'Alexandra Montgomery-Smith',
    nameFontSize: 16,
    subtitles: ['(she/her)'],
    details: ['a@b.example', 'b.example'],
  });
  expect(cardTexts(person, [...selectedFields, 'title']).nameFontSize).toBe(14);
  expect(cardTexts(person, null)).toMatchObject({ name: '', details: [] });
});

it.each<[Partial<BusinessCardDesign>, Partial<BusinessCardDesign>]>([
  [{}, {}],
  [{ background: null }, {}],
  [{ background: 'app' }, {}],
  [{ background: 'https://cdn.example/teal.svg' }, { background: 'app' }],
  [{ custom_background: '/mine.png' }, { background: null }],
  [
    { custom_background: '/mine.png', custom_card_color: 'teal' },
    { background: null, custom_background: null },
  ],
])('a design with %j is saved with the changes %j', (design, changes) => {
  expect(designToSave(generateEditForm({ ...DESIGN, ...design }).getRawValue())).toEqual({
    ...DESIGN,
    ...design,
    ...changes,
  });
});

it.each([
  ['CODE', 'summit.example', 'CODE'],
  ['', 'summit.example', 'https://summit.example/demo/people/7'],
  ['', '', 'https://app.example/demo/people/7'],
  ['', null, 'https://app.example/demo/people/7'],
])('the QR code of a badge with the code %j on the domain %j contains %s', (badge_code, custom_domains, text) => {
  expect(getQrData({ id: 7, badge_code }, { url_name: 'demo', custom_domains }, 'https://app.example/')).toBe(text);
});
