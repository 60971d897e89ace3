import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { SoundService } from './sound.service';

afterEach(() => vi.restoreAllMocks());

// Safari never plays a sound that was not loaded during a tap.
it('the first tap loads all sounds, except one that is playing', () => {
  const loaded: string[] = [];
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(function (this: HTMLMediaElement) {
    loaded.push(/[\w-]+(?=\.mp3)/.exec(this.src)?.[0] ?? this.src);
  });
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get').mockImplementation(function (this: HTMLMediaElement) {
    return !this.src.includes('call');
  });
  // Loads the sounds that earlier tests in this document have created, so that they don't load during this test.
  document.body.click();
  loaded.length = 0;

  TestBed.inject(SoundService).play('incoming-call');
  expect(loaded).toEqual([]);

  document.body.click();
  document.body.click();
  expect(loaded).toEqual(['incoming-alert', 'incoming-chat']);
});
