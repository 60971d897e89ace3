import { expect, test } from 'vitest';
import { containsText } from './contains-text';
import { latinDigits } from './latin-digits';

test.each([
  ["Aoife O'Brien", 'o’brien'],
  ['Aoife O’Brien', "o'b"],
  ['Aoife  Byrne', ' aoife byrne '],
  ['José', 'Jose\u0301'],
  ['Jose\u0301', 'JOSÉ'],
  ['Velo\u00A0Way', 'velo way'],
  ['Tariq Novák', 'novak'],
  ['Søren Strauß, Łódź', 'soren strauss lodz'],
  ['Işık', 'isik'],
  ['İstanbul Büyükşehir', 'istanbul buyuk'],
  ['Société Générale', 'generale'],
  ['Алёна', 'алена'],
  ['김민준', '김민'],
  ['أحمد', 'احمد'],
  ['نورة', 'نوره'],
  ['ＮＴＴ 東日本', 'ntt'],
  ['Hall ٣', 'hall 3'],
  ['Aoife O´Brien', "o'brien"],
  ['Wi-Fi and charging', 'wifi'],
  ['WiFi', 'wi-fi'],
  ['Jean-Pierre Moreau', 'moreau jean pierre'],
])('"%s" is found with "%s"', (text, wanted) => {
  expect(containsText(text, wanted)).toBe(true);
  expect(containsText(text, `${wanted}x`)).toBe(false);
});

test.each(['١٥٢٠٦٥', '１５２０６５', '१५२०६५', '๑๕๒๐๖๕'])('latinDigits converts %s to 152065', (typed) => {
  expect(latinDigits(typed)).toBe('152065');
});
