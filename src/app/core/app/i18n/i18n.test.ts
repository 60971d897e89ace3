import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import english from '@assets/i18n/en.json';
import { TranslateService } from '@ngx-translate/core';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { chooseLanguage } from './choose-language';
import { provideI18n } from './i18n.providers';
import { I18nService } from './i18n.service';

describe('choosing a language', () => {
  it.each([
    { offered: ['de'], stored: 'fr', browser: ['fr'], chosen: 'de' },
    { offered: ['en', 'de'], stored: 'fr', browser: ['de'], chosen: 'fr' },
    { offered: ['en', 'fr'], browser: ['fr-FR', 'en-US'], chosen: 'en' },
    { offered: ['en', 'pt'], browser: ['pt-BR'], chosen: 'pt' },
    { offered: ['en', 'ar', 'es'], browser: ['es-AR'], chosen: 'es' },
    { offered: ['fr', 'de', 'en'], browser: ['en-DE'], chosen: 'en' },
    { offered: ['en', 'fi'], browser: ['fil'], chosen: 'en' },
    { offered: ['en', 'zh-hans'], browser: ['zh-CN'], chosen: 'zh-hans' },
    { offered: ['en', 'zh-hans'], browser: ['zh-Hans-CN'], chosen: 'zh-hans' },
    { offered: ['en', 'zh-hans', 'zh-hant'], browser: ['zh-TW'], chosen: 'zh-hant' },
    { offered: ['en', 'es_419'], browser: ['es-419'], chosen: 'es_419' },
    { offered: [], browser: ['en'], chosen: undefined },
  ])('$offered for $browser, stored $stored: $chosen', ({ offered, stored, browser, chosen }) => {
    expect(chooseLanguage(offered, stored, browser)).toBe(chosen);
  });
});

describe('texts', () => {
  function setUp() {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting(), provideI18n()] });
    const translate = TestBed.inject(TranslateService);
    return {
      i18n: TestBed.inject(I18nService),
      file: (language: string) =>
        TestBed.inject(HttpTestingController).expectOne(`./assets/i18n/${language}.json?cache=`),
      text: (key: string, params?: object) => translate.instant(key, params) as string,
    };
  }

  afterEach(() => {
    vi.useRealTimers();
    Object.assign(document.documentElement, { dir: 'ltr', lang: 'en' });
  });

  it('are in English before a language is selected, with parameters filled in', () => {
    const { text } = setUp();
    const [key = '', template = ''] = Object.entries(english).find(([, text]) => text.includes('{{')) ?? [];
    const names = [...template.matchAll(/{{\s*(\w+)/g)].map(([, name = '']) => [name, 'Maya'] as const);

    expect(text(key, Object.fromEntries(names))).toBe(template.replace(/{{.*?}}/g, 'Maya'));
    expect(text('Doors open at 9. See {{you}}')).toBe('Doors open at 9. See {{you}}');
    expect(text('constructor')).toBe('constructor');
  });

  it('are in English if the language lacks them, or has no file', () => {
    const { i18n, file, text } = setUp();

    i18n.useLanguage('ar');
    file('ar').flush({ CONTAINER_BUTTON: 'دخول', CONTAINER_TITLE: '' });
    expect([text('CONTAINER_BUTTON'), text('CONTAINER_TITLE'), document.dir]).toEqual([
      'دخول',
      english.CONTAINER_TITLE,
      'rtl',
    ]);
    expect(['toString', 'constructor.name'].map((word) => text(word))).toEqual(['toString', 'constructor.name']);

    i18n.useLanguage('xx');
    file('xx').flush('', { status: 404, statusText: 'Not Found' });
    expect([text('CONTAINER_BUTTON'), document.dir]).toEqual(['Enter', 'ltr']);
  });

  it.each([
    ['de', '{{n}} Tag|{{n}} Tage', { 0: '0 Tage', 1: '1 Tag', 2: '2 Tage' }],
    ['pt', '{{n}} hora|{{n}} horas', { 0: '0 horas', 1: '1 hora', 2: '2 horas' }],
    ['fr', '{{n}} jour|{{n}} jours', { 0: '0 jour', 2: '2 jours', 1_000_000: '1000000 jours' }],
    ['ru', '{{n}} день|{{n}} дня|{{n}} дней', { 1: '1 день', 3: '3 дня', 11: '11 дней', 21: '21 день' }],
    ['cs', '{{n}} den|{{n}} dny|{{n}} dní', { 1: '1 den', 4: '4 dny', 5: '5 dní' }],
    ['ro', '{{n}} zi|{{n}} zile', { 1: '1 zi', 3: '3 zile', 20: '20 zile' }],
    ['ar', 'لا|واحد|اثنان|أيام|يومًا|يوم', { 0: 'لا', 1: 'واحد', 2: 'اثنان', 3: 'أيام', 11: 'يومًا', 100: 'يوم' }],
    ['es_419', '{{n}} d', { 1: '1 d' }],
  ])('%s: use the plural form for the number', (language, days, expected) => {
    const { i18n, file, text } = setUp();
    i18n.useLanguage(language);
    file(language).flush({ DAYS: days });
    expect(Object.keys(expected).map((n) => text('DAYS', { place: 'Oslo', n: Number(n) }))).toEqual(
      Object.values(expected),
    );
  });

  it("are in English until a retry loads the language's file", () => {
    vi.useFakeTimers();
    const { i18n, file, text } = setUp();
    i18n.useLanguage('ar');
    file('ar').error(new ProgressEvent('error'));
    expect(text('CONTAINER_BUTTON')).toBe('Enter');
    vi.advanceTimersByTime(6000);
    file('ar').flush({ CONTAINER_BUTTON: 'دخول' });
    expect(text('CONTAINER_BUTTON')).toBe('دخول');
  });
});
