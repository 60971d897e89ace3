import { DOCUMENT } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { describe, expect, it } from 'vitest';
import type { AppSettings, AppTheme } from '../app-settings.model';
import { BrandingService } from './branding.service';
import { determineShade, generatePalette, generateSteppedPalette, legibleColor } from './palette';

describe('palettes', () => {
  it.each([
    ['#01579b', { base: '#01579B', baseRgb: '1,87,155', shade: '#014E8C', tint: '#0171CA' }],
    ['rgba(255, 0, 0, 0.5)', { base: '#FF0000', shade: '#E60000', tint: '#FF4D4D' }],
    ['white', { base: '#FFFFFF', tint: '#FFFFFF' }],
    [null, { base: '#000000', baseRgb: '0,0,0' }],
  ])('contain the shades of %s', (color, expected) => {
    expect(generatePalette(color, '#fff')).toMatchObject({ ...expected, contrastRgb: '255,255,255' });
  });

  it("contain steps from the card's colour to the text's", () => {
    const steps = generateSteppedPalette('#FFFFFF', '#222222');
    expect(steps).toMatchObject({ '--ion-color-step-50': '#A7A7A7', '--ion-color-step-950': '#2D2D2D' });
  });

  it('count as light from a brightness of 128', () => {
    expect(['#7f7f7f', '#808080', 'blue', 'yellow'].map(determineShade)).toEqual(['dark', 'light', 'dark', 'light']);
  });
});

it.each([
  ['a legible colour stays the same', '#4338CA', 'white', '#f4f5f9', '#4338CA'],
  ['a slightly faint colour becomes slightly darker', '#3b82f6', 'white', '#f4f5f9', '#2F68C5'],
  ['white becomes as dark as text', 'white', 'white', '#f4f5f9', '#333333'],
  ['yellow becomes darker on white', '#ffd500', 'white', '#f4f5f9', '#806B00'],
  ['yellow stays the same on black', '#ffd500', '#1c1c24', 'black', '#FFD500'],
  ['black becomes as light as text on black', '#101014', '#1c1c24', 'black', '#DBDBDC'],
  ['black becomes grey on white, to be visible on the black page, too', '#101014', 'white', 'black', '#646466'],
  ['a colour becomes black or white if no shade is legible enough', 'red', '#808080', '#808080', '#000000'],
])('on a card, %s', (_, color, card, page, expected) => {
  expect(legibleColor(color, card, page)).toBe(expected);
});

it("a second event's theme replaces the first one completely, and a reset removes it", () => {
  const page = document.implementation.createHTMLDocument();
  page.head.append(Object.assign(page.createElement('link'), { rel: 'icon', href: 'https://app.example/own.svg' }));
  TestBed.configureTestingModule({ providers: [{ provide: DOCUMENT, useValue: page }] });
  const apply = (theme: Partial<AppTheme>) => TestBed.inject(BrandingService).initialise({ theme } as AppSettings);
  const variable = (name: string) => page.documentElement.style.getPropertyValue(name);
  const css = () => [...page.querySelectorAll('style')].map((style) => style.textContent);
  const icons = () => [...page.querySelectorAll('link')].map((link) => link.href);

  apply({
    sidebar_background_color: 'navy',
    link_color: 'teal',
    app_css: 'a{top:0}<SCRIPT src="x">\n</Script>b{top:0}',
    icon_image: 'https://media.example/a.png',
  });
  expect([variable('--pv-sidebar-color'), variable('--pv-link-color')]).toEqual(['#000080', 'teal']);
  expect(css()).toEqual(['a{top:0}b{top:0}']);
  expect(icons()).toEqual(Array(3).fill('https://media.example/a.png'));

  apply({ primary_color: 'red', sidebar_background_color: '', app_css: null, icon_image: null });
  expect([variable('--pv-sidebar-color'), variable('--pv-link-color')]).toEqual(['#FF0000', '']);
  expect(css()).toEqual(['']);
  expect(icons()).toEqual(Array(3).fill('https://app.example/own.svg'));

  apply({ primary_color: 'red', app_css: 'a{top:0}', icon_image: 'https://media.example/a.png' });
  // Android's shell sets this property on the same element, so `reset` must keep it.
  page.documentElement.style.setProperty('--safe-area-inset-top', '24px');
  TestBed.inject(BrandingService).reset();
  expect([variable('--pv-primary-color'), ...css()]).toEqual(['', '']);
  expect(variable('--safe-area-inset-top')).toBe('24px');
  expect(icons()).toEqual(Array(3).fill('https://app.example/own.svg'));
});
