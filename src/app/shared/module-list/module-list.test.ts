import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { provideIonicAngular } from '@ionic/angular/provide';
import { setUpStore } from '@testing/store-test-bed';
import { config, NEVER, throwError } from 'rxjs';
import { assert, describe, expect, it, onTestFinished, vi } from 'vitest';
import { onModulePage } from '../page-hooks/on-module-page';
import { LoadStateComponent } from '../page/load-state.component';
import { ModuleListComponent } from './module-list.component';

@Component({
  imports: [ModuleListComponent],
  template: `
    <pv-module-list emptyMessage="No rooms" [status]="status()" [empty]="true" (searched)="log.push($event)" />
  `,
})
class RoomsPageComponent {
  readonly status = signal<LoadStatus>('loading');
  readonly log: string[] = [];

  constructor() {
    onModulePage({ enter: (moduleId) => this.log.push(`enter ${moduleId}`), leave: () => this.log.push('leave') });
  }
}

async function openPage() {
  setUpStore(
    provideIonicAngular({ mode: 'md' }),
    provideRouter([
      { path: ':moduleId', component: RoomsPageComponent },
      { path: '', children: [] },
    ]),
  );
  const router = await RouterTestingHarness.create();
  return { router, page: await router.navigateByUrl('/12', RoomsPageComponent) };
}

describe('a module list page', () => {
  it('clears the search field for another module, where the same text triggers a search again', async () => {
    const { router, page } = await openPage();
    const field = router.routeNativeElement?.querySelector('input');
    assert(field);
    const search = async (value: string) => {
      field.value = value;
      field.dispatchEvent(new Event('input'));
      await expect.poll(() => page.log.at(-1)).toBe(value.trim());
    };

    await search(' hall ');
    await router.navigateByUrl('/15');
    expect([field.value, document.querySelector('pv-page')?.className]).toEqual(['', 'pv-module-15']);
    await search('hall');
    await router.navigateByUrl('/e3');
    await router.navigateByUrl('/');
    expect(page.log).toEqual(['enter 12', 'hall', 'enter 15', 'hall', 'enter NaN', 'leave']);
  });

  it.each<[LoadStatus, boolean, boolean]>([
    ['loading', false, false],
    ['loaded', true, false],
    ['failed', false, true],
  ])('with the status "%s", shows the empty card: %s, and the failure card: %s', async (status, empty, failed) => {
    const { router, page } = await openPage();
    page.status.set(status);
    router.detectChanges();
    const says = (text: string) => router.routeNativeElement?.textContent.includes(text);
    expect([says('No rooms'), says('TOAST_WARN_MESSAGE_DEFAULT')]).toEqual([empty, failed]);
  });

  it('offers a retry after a failure, even while another request is pending', async () => {
    const { router, page } = await openPage();
    const offersToTryAgain = () => {
      router.detectChanges();
      return router.routeNativeElement?.textContent.includes('SHARED_TRY_AGAIN');
    };
    const reads = TestBed.inject(ReadRetryService);
    const hanging = reads.trackRetry(NEVER, true).subscribe();
    onTestFinished(() => hanging.unsubscribe());
    page.status.set('failed');
    expect(offersToTryAgain()).toBe(true);

    reads.tryAgain();
    expect(offersToTryAgain()).toBe(false);
    reads
      .trackRetry(
        throwError(() => 'refused'),
        true,
      )
      .subscribe({ error: () => undefined });
    expect(offersToTryAgain()).toBe(true);
  });

  it('throws no error if a retry starts before its status is set', async () => {
    setUpStore(provideIonicAngular({ mode: 'md' }));
    config.onUnhandledError = vi.fn();
    onTestFinished(() => void (config.onUnhandledError = null));
    const { componentRef } = TestBed.createComponent(LoadStateComponent);
    TestBed.inject(ReadRetryService).tryAgain();
    componentRef.setInput('status', 'loaded');
    await new Promise((resolve) => setTimeout(resolve));
    expect(config.onUnhandledError).not.toHaveBeenCalled();
  });
});
