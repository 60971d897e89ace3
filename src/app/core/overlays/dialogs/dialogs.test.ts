import { Component, inject, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { setUpStore } from '@testing/store-test-bed';
import { firstValueFrom, toArray } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { DialogService } from './dialog.service';
import { OverlayRef } from './overlay-ref';
import { OverlayService } from './overlay.service';

@Component({
  selector: 'pv-doubler',
  template: '<button type="button" (click)="overlay.close(amount() * 2)">Double</button>',
})
class DoublerComponent {
  readonly overlay = inject<OverlayRef<number>>(OverlayRef);
  readonly amount = input.required<number>();
}

const DOUBLER = { component: () => Promise.resolve(DoublerComponent), inputs: { amount: 21 }, label: 'Doubler' };

function setUp() {
  const store = setUpStore(provideIonicAngular({ mode: 'md', animated: false, useSetInputAPI: true }));
  return { ...store, dialogs: TestBed.inject(DialogService), overlays: TestBed.inject(OverlayService) };
}

const press = (name: string) => page.getByRole('button', { name }).click();
const overlaysInPage = () => document.querySelectorAll('ion-modal, ion-alert').length;

afterEach(() => expect.poll(overlaysInPage).toBe(0));

test.each([
  ['DIALOG_CONFIRM_OK', [true]],
  ['DIALOG_CONFIRM_CANCEL', []],
])('a confirmation shows markup as plain text, and the button %s emits %j', async (button, values) => {
  const answer = firstValueFrom(setUp().dialogs.showConfirm({ message: '<b>Sure?</b>' }).pipe(toArray()));
  await expect.element(page.getByText('<b>Sure?</b>')).toBeVisible();
  await press(button);
  expect(await answer).toEqual(values);
});

test.each([
  ['its button', () => press('Go')],
  ['Enter', () => userEvent.keyboard('{Enter}')],
])('the password dialog emits the typed password on %s', async (_, confirm) => {
  const answer = firstValueFrom(setUp().dialogs.showPasswordConfirm({ message: 'Password', confirmText: 'Go' }));
  await expect.element(page.getByLabelText('Password', { exact: true })).toHaveFocus();
  await userEvent.keyboard('open sesame');
  await confirm();
  expect(await answer).toBe('open sesame');
});

test('an error dialog stays open until the user closes it, even if its caller unsubscribes', async () => {
  setUp().dialogs.showError({ message: 'Refused' }).subscribe().unsubscribe();
  await expect.element(page.getByText('Refused')).toBeVisible();
  await press('DIALOG_ERROR_OK');
});

test('a modal gets its inputs and emits its result', async () => {
  const result: Promise<number | undefined> = firstValueFrom(setUp().overlays.openModal(DOUBLER));
  await expect.element(page.getByRole('dialog', { name: 'Doubler' })).toBeVisible();
  await press('Double');
  expect(await result).toBe(42);
});

test('a popover without a focus trap does not take the focus from a field', async () => {
  const field = document.body.appendChild(document.createElement('textarea'));
  const onBlur = vi.fn();
  field.addEventListener('blur', onBlur);
  field.focus();
  const isOpen = new Promise((resolve) => addEventListener('didPresent', resolve, { once: true }));
  const popover = setUp()
    .overlays.openPopover({ ...DOUBLER, focusTrap: false })
    .subscribe();
  await isOpen;
  // Even a brief loss of the focus would cancel an input method's composition.
  expect(onBlur).not.toHaveBeenCalled();
  field.blur();
  expect(onBlur).toHaveBeenCalled();
  popover.unsubscribe();
  field.remove();
});

test('unsubscribing closes an open modal, and prevents a loading modal from opening', async () => {
  const { overlays } = setUp();
  overlays.openModal(DOUBLER).subscribe().unsubscribe();
  const open = overlays.openModal(DOUBLER).subscribe();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  await expect.poll(overlaysInPage).toBe(1);
  open.unsubscribe();
});

test('a modal whose component fails to load shows an error toast', async () => {
  const { overlays, toasts } = setUp();
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  await firstValueFrom(overlays.openModal({ component: () => Promise.reject(new Error('offline')), label: '' }));
  expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
  logged.mockRestore();
});
