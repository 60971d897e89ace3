import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { AnalyticsDataStream } from '../analytics/analytics-data-stream.service';
import { WindowToken } from '../window/window.token';
import { TagManagerService } from './tag-manager.service';
import type { TrackerWindow } from './trackers/tracker-builder';

function setUp() {
  // Scripts in a document without a window are never fetched.
  const page = document.implementation.createHTMLDocument();
  const window = {
    document: page,
    location: new URL('https://app.example/demo/verify/secret'),
  } as unknown as TrackerWindow;
  TestBed.overrideProvider(WindowToken, { useValue: window });
  const manager = TestBed.inject(TagManagerService);
  return {
    window,
    manager,
    stream: TestBed.inject(AnalyticsDataStream),
    load: (app: string, token: string, nativeId = '') =>
      manager.loadTags(['ga', 'unknown'], [{ id: 1, tag_type: 'ga', token }], { app, nativeId }),
    commands: () => window.ga?.q?.splice(0) ?? [],
  };
}

test('a script that arrives after the withdrawal finds nothing to do', () => {
  const { window, manager, load } = setUp();
  load('demo', 'UA-1');
  manager.removeTags('demo');
  load('demo', 'UA-1');
  expect(window.ga).toBeUndefined();
  expect(window['ga-disable-UA-1']).toBe(true);
});

test('loading twice counts a page once, and the next event reports to its own property alone', () => {
  const { window, manager, stream, load, commands } = setUp();
  load('demo', 'UA-1');
  expect(commands()).toContainEqual([
    'client.set',
    { location: 'https://app.example/demo/verify', title: '/demo/verify' },
  ]);
  load('demo', 'UA-1');
  stream.sendPageView({ page_path: '/demo' });
  expect(commands()).toEqual([
    ['client.set', { page: '/demo', title: '/demo' }],
    ['client.send', 'pageview', '/demo'],
  ]);

  manager.pauseFor('next');
  // It has no consent yet.
  manager.removeTags('next');
  stream.sendPageView({ page_path: '/next' });
  expect(commands()).toEqual([['client.remove']]);

  load('next', 'UA-2');
  expect(commands()[0]).toEqual(['create', 'UA-2', 'auto', 'client']);
  expect([window['ga-disable-UA-1'], window['ga-disable-UA-2']]).toEqual([true, false]);
});

test("in the native app the device's id takes the place of cookies", () => {
  const { load, commands } = setUp();
  load('demo', 'UA-1', 'device-7');
  expect(commands()[0]).toEqual(['create', 'UA-1', 'auto', { storage: 'none', clientId: 'device-7', name: 'client' }]);
});
