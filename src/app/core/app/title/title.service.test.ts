import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { createAction, createReducer, createSelector, on, props, provideStore, Store } from '@ngrx/store';
import { expect, it } from 'vitest';
import { provideI18n } from '../i18n/i18n.providers';
import { provideBadgeCount } from './badge-counts.service';
import { provideTitleSelector } from './title-selectors';
import { TitleService } from './title.service';

it("the tab title shows the unread count, the page's title once it has loaded, and the event", async () => {
  const loaded = createAction('[Test] Loaded', props<{ name: string }>());
  const selectName = createSelector(
    (state: object) => state as { name: string },
    ({ name }) => name,
  );
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'notes', data: { title: { static: 'PAGE_TITLE_NOTES' } }, children: [] },
        {
          path: 'person',
          data: { title: { fromSelector: 'peopleDetail' } },
          providers: [provideTitleSelector('peopleDetail', selectName)],
          children: [],
        },
        { path: '**', children: [] },
      ]),
      provideLocationMocks(),
      provideI18n(),
      provideStore({
        appCore: () => ({ appSettings: { name: 'Summit' } }),
        name: createReducer(
          '',
          on(loaded, (_, { name }) => name),
        ),
      }),
      provideBadgeCount('chat', () => 2),
      provideBadgeCount('alerts', () => 1),
    ],
  });
  const router = TestBed.inject(Router);
  const store = TestBed.inject(Store);
  TestBed.inject(TitleService).initialise();
  expect(document.title).toBe('(3) Summit');

  await router.navigateByUrl('/notes');
  await router.navigateByUrl('/person');
  expect(document.title).toBe('(3) Notes | Summit');
  store.dispatch(loaded({ name: 'Maya Okafor' }));
  expect(document.title).toBe('(3) Maya Okafor | Summit');

  await router.navigateByUrl('/elsewhere');
  store.dispatch(loaded({ name: 'Tom Berg' }));
  expect(document.title).toBe('(3) Maya Okafor | Summit');
});
