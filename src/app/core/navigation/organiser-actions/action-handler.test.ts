import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import type { AppSettings } from '@core/app/app-settings.model';
import { NavigationActions } from '@core/routing/navigation.actions';
import { Actions, ofType } from '@ngrx/effects';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it, vi } from 'vitest';
import { ActionsUtilityService } from '../event-triggers/actions-utility.service';
import { ObserversUtilityService } from '../event-triggers/observers-utility.service';
import { TriggerHandlerService } from '../event-triggers/trigger-handler.service';
import { ActionHandlerService } from './action-handler.service';

function setUp() {
  const store = setUpStore(provideRouter([{ path: '**', children: [] }]));
  const moves: string[] = [];
  TestBed.inject(Actions)
    .pipe(
      ofType(
        NavigationActions.goToAppPage,
        NavigationActions.goToAppModule,
        NavigationActions.goToAppUserPage,
        NavigationActions.goToPage,
      ),
    )
    .subscribe(({ urlSegments }) => moves.push(urlSegments.join('/')));
  return { ...store, moves };
}

describe('ActionHandlerService', () => {
  it('runs actions in order, and skips unknown actions and the module that is already open', async () => {
    const { moves } = setUp();
    await TestBed.inject(Router).navigateByUrl('/demo/modules/123/agenda');
    const list = [
      ['OPEN_SURVEY', '4'],
      ['AWARD_POINTS', '10'],
      ['constructor', '1'],
      ['OPEN_MODULE', '123'],
      ['OPEN_MODULE', '12'],
      ['OPEN_BADGE', '9'],
    ] as const;

    await TestBed.inject(ActionHandlerService).handleActions(
      list.map(([action, value], id) => ({ id, action, value })),
    );

    expect(moves).toEqual(['poll/4', '12', 'badge']);
  });

  it.each<[string, string[][], string[]]>([
    ['itself', [['1']], []],
    ['itself by its URL', [['/demo/modules/1']], []],
    ['its event, whose home module it is', [['/demo']], []],
    ['itself through another link', [['2'], ['7', '1']], []],
    ['itself and a page', [['1', '7']], ['7']],
    ['other links that lead to each other', [['2'], ['3'], ['2']], ['2']],
    ['another event', [['/other/modules/1']], ['/other/modules/1']],
  ])('opens nothing that leads back to the same direct link: a link to %s', async (_, targets, opened) => {
    const { moves, dispatch } = setUp();
    dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings: { homepage: { id: 1 } } as AppSettings }));
    const links = targets.map((values, index) => ({
      id: String(index + 1),
      actions: values.map((value, id) => ({ id, value, action: value.startsWith('/') ? 'OPEN_URL' : 'OPEN_MODULE' })),
    }));
    const run = () => TestBed.inject(ActionHandlerService).runDirectLink(1, links);

    if (opened.length > 0) run();
    else expect(run).toThrow('leads back to itself');
    await vi.waitFor(() => expect(moves).toEqual(opened));
  });

  it("runs each action of a trigger once, in the event's order, and none in another event", async () => {
    const { respond, dispatch, moves } = setUp();
    TestBed.inject(ActionsUtilityService).fetchActions('demo').subscribe();
    TestBed.inject(ObserversUtilityService).fetchObservers('demo').subscribe();
    respond(
      '/actions/',
      [1, 2, 3].map((id) => ({ id, action: 'OPEN_MAP', value: String(id) })),
    );
    respond('/observers/', [
      { event_type: 'POLL_RESPONSE', value: '12', actions: [3, 1, 99] },
      { event_type: 'POLL_RESPONSE', value: '12', actions: [3] },
      { event_type: 'POLL_RESPONSE', value: 12, actions: [2] },
      { event_type: 'CHOICE_POLL_RESPONSE', value: '12', actions: [2] },
    ]);
    const triggers = TestBed.inject(TriggerHandlerService);

    triggers.handle('POLL_RESPONSE', 12);
    await vi.waitFor(() => expect(moves).toEqual(['map/1', 'map/3']));

    dispatch(AppCoreActions.setAppName({ appName: 'other' }));
    triggers.handle('POLL_RESPONSE', 12);
    expect(moves).toHaveLength(2);
  });
});
