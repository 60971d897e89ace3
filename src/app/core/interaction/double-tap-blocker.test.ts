import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DoubleTapBlockerService } from './double-tap-blocker.service';

const ROW_PX = 60;
const list = document.createElement('ul');
let tappedRows: string[];

/** Renders four rows with a button each. Tests may remove any row except "stays". */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  tappedRows = [];
  list.style.cssText = 'position: fixed; inset: 0 auto auto 0; margin: 0; padding: 0; list-style: none';
  list.replaceChildren(
    ...['A', 'B', 'C', 'stays'].map((name) => {
      const row = document.createElement('li');
      const button = document.createElement('button');
      row.style.blockSize = `${ROW_PX}px`;
      button.style.cssText = 'inline-size: 100px; block-size: 40px';
      button.addEventListener('click', () => tappedRows.push(name));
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

function tap(
  row = 0,
  { distance = 0, handlerDelay = 0, ...how }: PointerEventInit & { distance?: number; handlerDelay?: number } = {},
) {
  const x = 50 + distance;
  const y = 20 + row * ROW_PX;
  const init = { bubbles: true, cancelable: true, detail: 1, pointerType: 'touch', clientX: x, clientY: y, ...how };
  const click = Object.defineProperty(new PointerEvent('click', init), 'timeStamp', {
    value: Date.now() - handlerDelay,
  });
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
  ['the second tap of a double tap', ['A'], () => tap(0, { distance: 10 })],
  ['a later tap', ['A', 'B'], () => pass(400).then(() => tap())],
  [
    'the second tap of a double tap, handled late by a slow phone',
    ['A'],
    () => pass(400).then(() => tap(0, { handlerDelay: 400 })),
  ],
  ['a tap on another row', ['A', 'C'], () => tap(1)],
  ['a key press', ['A', 'B'], () => tap(0, { detail: 0, pointerType: '' })],
  ['a mouse’s double click', ['A'], () => tap(0, { detail: 2, pointerType: 'mouse' })],
  ['another mouse click', ['A', 'B'], () => tap(0, { detail: 1, pointerType: 'mouse' })],
  ['a tap after scrolling', ['A', 'B'], () => tapAfter('pointercancel')],
  ["a tap after the browser's Back button", ['A', 'B'], () => tapAfter('popstate')],
])('if a tap has removed its row, and %s follows, the tapped rows are %j', async (_, expected, act) => {
  tap();
  list.firstElementChild?.remove();
  await pass(650);
  await act();
  expect(tappedRows).toEqual(expected);
});

it('ignores a tap right after a row was removed, even long after the first tap', async () => {
  tap();
  await pass(3000);
  list.firstElementChild?.remove();
  await pass(300);
  tap();
  expect(tappedRows).toEqual(['A']);
});

it('allows fast taps on a button that stays the same', () => {
  for (let taps = 0; taps < 3; taps++) tap(3);
  expect(tappedRows).toEqual(['stays', 'stays', 'stays']);
});

it('allows fast taps on labels, even if each label is hidden by its tap, as in a gallery without scripts', () => {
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

it('ignores the second tap on a button that the first tap has expanded', () => {
  const button = list.querySelector('li:last-child button');
  button?.addEventListener('click', () => (button.ariaExpanded = 'true'));
  tap(3);
  tap(3);
  expect(tappedRows).toEqual(['stays']);
});

it.each([
  ['dialog', 'willPresent'],
  ['menu', 'ionWillOpen'],
])('ignores a tap right after a %s has opened, even long after the first tap', async (_, event) => {
  tap();
  await pass(3000);
  const dialog = document.createElement('button');
  dialog.style.cssText = 'position: fixed; inset: 0 auto auto 0; inline-size: 100px; block-size: 40px';
  dialog.addEventListener('click', () => tappedRows.push('dialog'));
  document.body.append(dialog);
  dialog.dispatchEvent(new Event(event, { bubbles: true }));
  await pass(300);
  tap();
  dialog.remove();
  expect(tappedRows).toEqual(['A']);
});

it.each([
  ['a dialog’s button', 'button'],
  ['a dialog’s backdrop', 'div'],
  ['a card', 'button', 'pv-notification'],
])(
  'allows a tap 700 ms after the tap on %s, even if that element was removed only just before',
  async (_, tag, card = 'ion-modal') => {
    // An earlier test may have registered Ionic's element, which would render the button too late. Without the HTML
    // namespace, this stays a plain element.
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
    expect(tappedRows).toEqual([]);
    await pass(200);
    tap();
    expect(tappedRows).toEqual(['A']);
  },
);
