import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { expect, it } from 'vitest';
import { BrokenImagesService } from './broken-images.service';

it('a broken image is forgotten on the next page, unless it is still in the document', async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const brokenImages = TestBed.inject(BrokenImagesService);
  const picture = document.body.appendChild(document.createElement('img'));
  picture.src = 'data:,';
  await expect.poll(() => brokenImages.has('data:,')).toBe(true);

  await TestBed.inject(Router).navigateByUrl('/first');
  expect(brokenImages.has('data:,')).toBe(true);
  picture.remove();
  await TestBed.inject(Router).navigateByUrl('/second');
  expect(brokenImages.has('data:,')).toBe(false);
});
