import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { containsText } from '@core/util/text/contains-text';
import { latinDigits } from '@core/util/text/latin-digits';
import { expect, test } from 'vitest';
import { searchInterceptor } from './search.interceptor';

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

test.each(['١٥٢٠٦٥', '１５２０６５', '१५२०६५', '๑๕๒๐๖๕'])('%s is 152065', (typed) => {
  expect(latinDigits(typed)).toBe('152065');
});

test.each([
  ['tom ', ['tom']],
  ['o’brien', ["o'brien", 'o’brien']],
  ['josé', ['josé', 'jose\u0301', 'jose']],
  ['山田太郎', ['山田太郎', '山田 太郎', '山 田太郎', '山田太 郎']],
  ['احمد', ['احمد', 'أحمد', 'إحمد', 'آحمد']],
  ['نوره', ['نوره', 'نورة']],
])('while the server finds nothing for "%s", it is asked for %j', (typed, asked) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([searchInterceptor])), provideHttpClientTesting()],
  });
  const answers: unknown[] = [];
  TestBed.inject(HttpClient)
    .get('/people', { params: { search: typed, limit: 10 } })
    .subscribe((answer) => answers.push(answer));

  const none = { count: 0, results: [] };
  for (const search of asked)
    TestBed.inject(HttpTestingController)
      .expectOne(({ params }) => params.get('search') === search && params.get('limit') === '10')
      .flush(none);
  expect(answers).toEqual([none]);
});
