import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TitleService } from '@core/app/title/title.service';
import { WindowToken } from '@core/device/browser/window.token';
import { expect, test } from 'vitest';
import { AnalyticsDataStream } from '../analytics/analytics-data-stream.service';
import { TagManagerService } from './tag-manager.service';
import type { TrackerWindow } from './trackers/tracker-builder';

function setUp() {
  // This document has no window, so the trackers' scripts are never fetched.
  const page = document.implementation.createHTMLDocument('Agenda | Demo');
  const pageTitle = signal<string | undefined>('Agenda');
  const window = {
    document: page,
    location: new URL('https://app.example/demo/verify/secret'),
  } as unknown as TrackerWindow;
  TestBed.overrideProvider(WindowToken, { useValue: window });
  TestBed.overrideProvider(TitleService, { useValue: { pageTitle } });
  const manager = TestBed.inject(TagManagerService);
  return {
    window,
    pageTitle,
    manager,
    stream: TestBed.inject(AnalyticsDataStream),
    load: (app: string, token: string, nativeId = '') =>
      manager.loadTags(['ga', 'unknown'], [{ id: 1, tag_type: 'ga', token }], { app, nativeId }),
    commands: () => window.ga?.q?.splice(0) ?? [],
  };
}

test('withdrawing consent disables a tracker, even if its script loads later', () => {
  const { window, manager, load } = setUp();
  load('demo', 'UA-1');
  manager.removeTags('demo');
  load('demo', 'UA-1');
  expect(window.ga).toBeUndefined();
  expect(window['ga-disable-UA-1']).toBe(true);
});

test('loading a tracker twice reports a page once, and the next event reports only to its own property', () => {
  const { window, manager, stream, load, commands } = setUp();
  load('demo', 'UA-1');
  expect(commands()).toContainEqual([
    'client.set',
    { anonymizeIp: true, location: 'https://app.example/demo/verify', title: 'Agenda | Demo' },
  ]);
  load('demo', 'UA-1');
  stream.sendPageView({ page_path: '/demo' });
  expect(commands()).toEqual([
    ['client.set', { page: '/demo', title: 'Agenda | Demo' }],
    ['client.send', 'pageview', '/demo'],
  ]);

  manager.pauseFor('next');
  // The app calls this when the next event opens, because the user hasn't consented to its cookies yet.
  manager.removeTags('next');
  stream.sendPageView({ page_path: '/next' });
  expect(commands()).toEqual([['client.remove']]);

  load('next', 'UA-2');
  expect(commands()[0]).toEqual(['create', 'UA-2', 'auto', 'client']);
  expect([window['ga-disable-UA-1'], window['ga-disable-UA-2']]).toEqual([true, false]);
});

test("a tracker that is added after a login reports the visible page, and the others don't repeat it", () => {
  const { manager, stream, commands } = setUp();
  const [ours, theirs] = [
    { id: 1, name: 'default', tag_type: 'ga', token: 'UA-0' },
    { id: 2, tag_type: 'ga', token: 'UA-1' },
  ] as const;
  manager.loadTags(['ga'], [ours], { app: 'demo', nativeId: '' });
  stream.sendPageView({ page_path: '/demo/people' });
  const pageViews = () => commands().filter((command) => (command as unknown[])[1] === 'pageview');
  expect(pageViews()).toEqual([['send', 'pageview', '/demo/people']]);
  manager.loadTags(['ga'], [ours, theirs], { app: 'demo', nativeId: '' });
  expect(pageViews()).toEqual([['client.send', 'pageview', '/demo/people']]);
});

test.each([
  ['a page', '/demo/modules/2/agenda', 'Agenda', 'Agenda | Demo'],
  ["a user's note", '/demo/note/5', 'My doubts', 'https://app.example/demo/note/5'],
  ['a page whose title has not loaded yet', '/demo/person/7', undefined, 'https://app.example/demo/person/7'],
])('trackers get the title or, if it is private or missing, the URL: %s', (_, path, title, sent) => {
  const { window, pageTitle, stream, load, commands } = setUp();
  load('demo', 'UA-1');
  window.location.href = `https://app.example${path}`;
  pageTitle.set(title);
  stream.sendPageView({ page_path: path });
  expect(commands()).toContainEqual(['client.set', { page: path, title: sent }]);
});

test("in the native app, trackers use the device's id instead of cookies", () => {
  const { load, commands } = setUp();
  load('demo', 'UA-1', 'device-7');
  expect(commands()[0]).toEqual(['create', 'UA-1', 'auto', { storage: 'none', clientId: 'device-7', name: 'client' }]);
});
