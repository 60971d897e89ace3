import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { searchInterceptor } from './search.interceptor';
import { holdsText } from './spelling';

test.each([
  ["Aoife O'Brien", 'o’brien'],
  ['Aoife O’Brien', "o'b"],
  ['Aoife  Byrne', ' aoife byrne '],
  ['José', 'Jose\u0301'],
  ['Jose\u0301', 'JOSÉ'],
  ['Velo\u00A0Way', 'velo way'],
])('"%s" is found with "%s"', (text, wanted) => {
  expect(holdsText(text, wanted)).toBe(true);
  expect(holdsText(text, `${wanted}x`)).toBe(false);
});

test('the server is asked for one plain spelling', () => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([searchInterceptor])), provideHttpClientTesting()],
  });
  TestBed.inject(HttpClient)
    .get('/people', { params: { search: ' Jose\u0301  o’brien ', limit: 10 } })
    .subscribe();

  const { params } = TestBed.inject(HttpTestingController).expectOne(
    '/people?search=Jos%C3%A9%20o%27brien&limit=10',
  ).request;
  expect(params.get('search')).toBe("José o'brien");
});
