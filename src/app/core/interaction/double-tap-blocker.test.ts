import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DoubleTapBlockerService } from './double-tap-blocker.service';

const ROW_PX = 60;
const list = document.createElement('ul');
let answered: string[];

/** A list of requests. Each goes when it is answered, at once or after a while; the last one stays. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  answered = [];
  list.style.cssText = 'position: fixed; inset: 0 auto auto 0; margin: 0; padding: 0; list-style: none';
  list.replaceChildren(
    ...['A', 'B', 'C', 'stays'].map((name) => {
      const row = document.createElement('li');
      const button = document.createElement('button');
      row.style.blockSize = `${ROW_PX}px`;
      button.style.cssText = 'inline-size: 100px; block-size: 40px';
      button.addEventListener('click', () => answered.push(name));
      row.append(button);
      return row;
    }),
  );
  document.body.append(list);
  TestBed.inject(DoubleTapBlockerService);
});

afterEach(() => {
  list.remove();
  vi.useRealTimers();
});

function tap(row = 0, { drift = 0, late = 0, ...how }: PointerEventInit & { drift?: number; late?: number } = {}) {
  const x = 50 + drift;
  const y = 20 + row * ROW_PX;
  const init = { bubbles: true, cancelable: true, detail: 1, pointerType: 'touch', clientX: x, clientY: y, ...how };
  const click = Object.defineProperty(new PointerEvent('click', init), 'timeStamp', { value: Date.now() - late });
  document.elementFromPoint(x, y)?.dispatchEvent(click);
}

function tapAfter(event: string): void {
  window.dispatchEvent(new Event(event));
  tap();
}

async function pass(ms: number): Promise<void> {
  await Promise.resolve();
  vi.setSystemTime(Date.now() + ms);
}

it.each<[string, string[], () => void | Promise<void>]>([
  ['the second half of a double tap', ['A'], () => tap(0, { drift: 10 })],
  ['a tap that was aimed anew', ['A', 'B'], () => pass(400).then(() => tap())],
  ['the second half, heard late by a slow phone', ['A'], () => pass(400).then(() => tap(0, { late: 400 }))],
  ['a tap on another row', ['A', 'C'], () => tap(1)],
  ['a key', ['A', 'B'], () => tap(0, { detail: 0, pointerType: '' })],
  ['a mouse’s double click', ['A'], () => tap(0, { detail: 2, pointerType: 'mouse' })],
  ['a mouse’s next click', ['A', 'B'], () => tap(0, { detail: 1, pointerType: 'mouse' })],
  ['a tap after scrolling', ['A', 'B'], () => tapAfter('pointercancel')],
  ['a tap after Back', ['A', 'B'], () => tapAfter('popstate')],
])('once a tap has taken its row away, %s answers %j', async (_, expected, act) => {
  tap();
  list.firstElementChild?.remove();
  await pass(650);
  await act();
  expect(answered).toEqual(expected);
});

it('counts from when the row has gone, since the server may take its time', async () => {
  tap();
  await pass(3000);
  list.firstElementChild?.remove();
  await pass(300);
  tap();
  expect(answered).toEqual(['A']);
});

it('leaves alone what stays in its place, however fast it is tapped', () => {
  for (let taps = 0; taps < 3; taps++) tap(3);
  expect(answered).toEqual(['stays', 'stays', 'stays']);
});

it('lets labels switch the fields beside them, even if each goes at its tap, as in a gallery without scripts', () => {
  for (const id of ['one', 'two']) {
    const field = Object.assign(document.createElement('input'), { type: 'checkbox', id });
    const label = Object.assign(document.createElement('label'), { htmlFor: id, textContent: 'Next' });
    label.style.cssText = 'position: fixed; inset: 0 auto auto 0; inline-size: 100px; block-size: 40px';
    label.addEventListener('click', () => (label.hidden = true));
    list.append(field, label);
  }
  tap();
  tap();
  expect(list.querySelectorAll(':checked')).toHaveLength(2);
});

it('does not fold up again what the first half has unfolded', () => {
  const button = list.querySelector('li:last-child button');
  button?.addEventListener('click', () => (button.ariaExpanded = 'true'));
  tap(3);
  tap(3);
  expect(answered).toEqual(['stays']);
});

it.each([
  ['dialog', 'willPresent'],
  ['menu', 'ionWillOpen'],
])('counts from when a %s has come, since the network may take its time', async (_, event) => {
  tap();
  await pass(3000);
  const dialog = document.createElement('button');
  dialog.style.cssText = 'position: fixed; inset: 0 auto auto 0; inline-size: 100px; block-size: 40px';
  dialog.addEventListener('click', () => answered.push('dialog'));
  document.body.append(dialog);
  dialog.dispatchEvent(new Event(event, { bubbles: true }));
  await pass(300);
  tap();
  dialog.remove();
  expect(answered).toEqual(['A']);
});

it.each([
  ['a dialog’s button', 'button'],
  ['what lies around a dialog', 'div'],
  ['a card', 'button', 'pv-notification'],
])(
  'counts from the tap on %s, as that lets taps through long before it has gone',
  async (_, tag, card = 'ion-modal') => {
    // An earlier test may have loaded Ionic's own, which would not draw the button in time. Outside HTML, it stays as
    // it is.
    const dialog = document.createElementNS(null, card);
    const close = document.createElement(tag);
    close.style.cssText = 'position: fixed; inset: 0 auto auto 0; inline-size: 100px; block-size: 40px';
    dialog.append(close);
    document.body.append(dialog);
    tap();
    await pass(500);
    dialog.remove();
    await pass(100);
    tap();
    expect(answered).toEqual([]);
    await pass(200);
    tap();
    expect(answered).toEqual(['A']);
  },
);
