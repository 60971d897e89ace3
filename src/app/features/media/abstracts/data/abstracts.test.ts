import { ImageService } from '@core/content/images/image.service';
import { BreakpointService } from '@core/device/browser/breakpoint.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import { AbstractsActions } from './abstracts.actions';
import { AbstractsEffects } from './abstracts.effects';
import { abstractsFeature } from './abstracts.reducer';

function setUp() {
  const isLarge = new BehaviorSubject(true);
  const measurements: ((detail: object) => void)[] = [];
  const app = setUpStore(
    provideState(abstractsFeature),
    provideEffects(AbstractsEffects),
    { provide: BreakpointService, useValue: { matches: () => isLarge } },
    { provide: ImageService, useValue: { getImageDetail: () => new Promise((resolve) => measurements.push(resolve)) } },
  );
  const open = (id: number, fields: object = {}) => {
    app.dispatch(AbstractsActions.getDetail({ moduleId: 14, submissionId: id }));
    app.respond(`/submissions/${id}/?expand=~all`, { id, likes: [], like_count: 5, ...fields });
  };
  return { ...app, isLarge, measurements, open, detail: () => app.read(abstractsFeature.selectDetail) };
}

it('keeps the layout when another module opens, but clears the applied tags', () => {
  const app = setUp();
  const filters = [{ id: 1, text: 'Energy', background_colour: '', text_colour: '' }];
  app.dispatch(AbstractsActions.getModule({ moduleId: 14 }));
  app.respond('/modules/14/abstracts/', { display_setting: 'display_list' });
  app.dispatch(AbstractsActions.applyFilters({ filters }));
  app.dispatch(AbstractsActions.getModule({ moduleId: 14 }));
  expect(app.read(abstractsFeature.selectList).appliedFilters).toEqual(filters);

  app.dispatch(AbstractsActions.getModule({ moduleId: 15 }));
  app.respond('/modules/15/abstracts/', { display_setting: 'display_masonry' });
  expect(app.read(abstractsFeature.selectList)).toMatchObject({ layout: 'display_list', appliedFilters: [] });
});

it('selects the initial tab by the screen width, until the page closes', () => {
  const app = setUp();
  app.open(1);
  expect(app.detail().currentTab).toBeNull();
  app.open(2, { qanda: 1, livepoll: 1 });
  expect(app.detail().currentTab).toBe('Q&A');
  app.isLarge.next(false);
  expect(app.detail().currentTab).toBe('Content');
  app.dispatch(AbstractsActions.leavePage());
  expect(app.isLarge.observed).toBe(false);
});

it('ignores late results for the previous poster: its image size and its like', async () => {
  const app = setUp();
  app.open(1, { displayed_media_type: 'image', displayed_image: 'one.png' });
  app.dispatch(AbstractsActions.likeAbstract({ moduleId: 14, submissionId: 1 }));
  app.open(2);
  app.respond('/submissions/1/like/');
  app.measurements[0]?.({ source: 'one.png' });
  await new Promise((resolve) => setTimeout(resolve));

  expect(app.detail()).toMatchObject({ imageDetails: null, submission: { id: 2, like_count: 5 } });
});

it('reports an error if a visitor opens a document, or if the poster fails to load', () => {
  const app = setUp();
  app.open(1, { displayed_doc: { link: 'https://files.example/poster.pdf' } });
  expect(app.detail().documentUrl).toBeNull();
  expect(app.toasts()).toEqual(['ABSTRACTS_ERROR_GENERIC']);

  app.dispatch(AbstractsActions.getDetail({ moduleId: 14, submissionId: NaN }));
  expect(app.requests('/submissions/')).toEqual([]);
  expect(app.detail().status).toBe('failed');
});
