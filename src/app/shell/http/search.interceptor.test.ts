import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { searchInterceptor } from './search.interceptor';

test.each([
  ['tom ', ['tom']],
  ['o’brien', ["o'brien", 'o’brien']],
  ['josé', ['josé', 'jose\u0301', 'jose']],
  ['山田太郎', ['山田太郎', '山田 太郎', '山 田太郎', '山田太 郎']],
  ['احمد', ['احمد', 'أحمد', 'إحمد', 'آحمد']],
  ['نوره', ['نوره', 'نورة']],
])('if the server finds nothing for "%s", the app searches for %j', (typed, searches) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([searchInterceptor])), provideHttpClientTesting()],
  });
  const responses: unknown[] = [];
  TestBed.inject(HttpClient)
    .get('/people', { params: { search: typed, limit: 10 } })
    .subscribe((response) => responses.push(response));

  const none = { count: 0, results: [] };
  for (const search of searches)
    TestBed.inject(HttpTestingController)
      .expectOne(({ params }) => params.get('search') === search && params.get('limit') === '10')
      .flush(none);
  expect(responses).toEqual([none]);
});
