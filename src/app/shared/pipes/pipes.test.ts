import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { environment } from '@environments/environment';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { DateRelativePipe } from './date-relative.pipe';
import { DurationPipe } from './duration.pipe';
import { ImageDimensionsPipe } from './image-dimensions.pipe';
import { MimetypeIconPipe } from './mimetype-icon.pipe';
import { SplitAroundPipe } from './split-around.pipe';

describe('pipes', () => {
  const { PV_MEDIA_URL } = environment;
  afterEach(() => {
    environment.PV_MEDIA_URL = PV_MEDIA_URL;
    vi.useRealTimers();
  });

  it.each([
    [59.9, undefined, '00:00:59'],
    [90_000, undefined, '25:00:00'],
    [3725, 'mm:ss', '62:05'],
    [NaN, undefined, ''],
  ])('duration: %d seconds in the format %s are "%s"', (seconds, format, text) => {
    expect(new DurationPipe().transform(seconds, format)).toBe(text);
  });

  it.each([
    ['https://media.test/', 'https://media.test/a.png?v=2#top', 80, 'https://media.test/a.png?d=80x80#top'],
    ['https://media.test/', 'https://media.test/a.png', 0, 'https://media.test/a.png'],
    ['https://media.test/', 'https://other.test/a.png?v=2', 80, 'https://other.test/a.png?v=2'],
    ['', 'https://other.test/a.png?v=2', 80, 'https://other.test/a.png?v=2'],
  ])(
    'imageDimensions: with the media server "%s", the image %s at %d px has the URL %s',
    (mediaUrl, url, width, expected) => {
      environment.PV_MEDIA_URL = mediaUrl;
      expect(new ImageDimensionsPipe().transform(url, width)).toBe(expected);
    },
  );

  it.each([
    ['application/vnd.ms-excel', 'grid_on'],
    ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'description'],
    ['video/mp4', 'insert_drive_file'],
    [null, 'insert_drive_file'],
  ])('mimetypeIcon: the type %s has the icon %s', (mimetype, glyph) => {
    expect(new MimetypeIconPipe().transform(mimetype)).toBe(glyph);
  });

  it.each([
    ['12 Points', 12, { before: '', after: ' Points' }],
    ['Noch 04:05 bis zum Beginn', '04:05', { before: 'Noch ', after: ' bis zum Beginn' }],
    ['Lost', '04:05', { before: 'Lost', after: '' }],
  ])('splitAround: splits "%s" around %s', (text, value, parts) => {
    expect(new SplitAroundPipe().transform(text, value)).toEqual(parts);
  });

  it('dateRelative: updates the text as time passes, and stops its timer with the view', () => {
    @Component({ imports: [DateRelativePipe], template: '{{ posted | dateRelative }}' })
    class PostComponent {
      readonly posted = Date.now() - 355_000;
    }
    vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
    const fixture = TestBed.createComponent(PostComponent);
    const text = () => (fixture.nativeElement as Element).textContent;
    TestBed.tick();
    expect(text()).toBe('5 minutes ago');

    vi.advanceTimersByTime(10_000);
    TestBed.tick();
    expect(text()).toBe('6 minutes ago');
    fixture.destroy();
    expect(vi.getTimerCount()).toBe(0);
  });
});
