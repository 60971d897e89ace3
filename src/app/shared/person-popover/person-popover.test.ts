import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { provideIonicAngular } from '@ionic/angular/provide';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { PersonPopoverDirective } from './person-popover.directive';

@Component({
  imports: [PersonPopoverDirective],
  template: `<span [pvPersonPopover]="{ id: 7, first_name: 'Ann', last_name: 'Lee', job_title: 'Planner' }"
    >Author</span
  >`,
})
class HostComponent {}

it.each([
  [200, 'Mayor'],
  [500, 'Planner'],
])('shows the known job title immediately, and after a response with status %i "%s"', async (status, jobTitle) => {
  const { request } = setUpStore(provideIonicAngular({ mode: 'md', useSetInputAPI: true, animated: false }), {
    provide: PEOPLE_VISIBILITY,
    useValue: signal({ first_name: true, last_name: true }),
  });
  TestBed.createComponent(HostComponent);

  await page.getByText('Author').click();
  const personRequest = await vi.waitFor(
    () => request('/peoples/7/?fields=first_name&fields=last_name&fields=job_title'),
    5000,
  );
  await expect.element(page.getByText('Planner')).toBeVisible();
  personRequest.flush({ first_name: 'Ann', last_name: 'Lee', job_title: 'Mayor' }, { status, statusText: 'Answered' });
  await new Promise(requestAnimationFrame);

  await expect.element(page.getByText(jobTitle)).toBeVisible();
  await page.getByRole('button', { name: 'PERSON_POPOVER_CLOSE_BUTTON_HINT' }).click();
  await expect.element(page.getByText(jobTitle)).not.toBeInTheDocument();
});
