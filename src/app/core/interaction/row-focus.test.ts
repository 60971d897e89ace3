import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { RowFocusService } from './row-focus.service';

const box = document.createElement('section');
const control = (id: string) => box.querySelector<HTMLElement>(`#${id} button`);
const row = (id: string) => box.querySelector(`#${id}`);

beforeEach(() => {
  box.tabIndex = -1;
  const list = document.createElement('ul');
  list.append(
    ...['a', 'b', 'c'].map((id) => {
      const item = document.createElement('li');
      item.id = id;
      item.append(document.createElement('button'));
      return item;
    }),
  );
  box.replaceChildren(list);
  document.body.append(box);
  TestBed.inject(RowFocusService);
});
afterEach(() => box.remove());

it.each<[string, string, () => void, () => Element | null]>([
  ['moving a row', 'c', () => row('a')?.before(row('c') ?? ''), () => control('c')],
  ['removing a row', 'b', () => row('b')?.remove(), () => row('c')],
  ['removing the last row', 'c', () => row('c')?.remove(), () => row('b')],
  ['removing all rows', 'b', () => row('b')?.parentElement?.remove(), () => box],
  ['removing a control', 'b', () => control('b')?.remove(), () => row('b')],
  ['disabling a control', 'b', () => control('b')?.setAttribute('disabled', ''), () => row('b')],
  ['removing another row', 'b', () => row('a')?.remove(), () => control('b')],
])('%s keeps the focus in the list', async (_, id, change, focusedElement) => {
  const expected = () => expect(document.activeElement).toBe(focusedElement());
  control(id)?.focus();
  change();
  await Promise.resolve();
  expected();
});

it('a removed row does not get the focus back after a tap elsewhere', async () => {
  control('b')?.focus();
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  control('b')?.blur();
  row('b')?.remove();
  await Promise.resolve();
  expect(document.activeElement).toBe(document.body);
});

it('a changed list does not focus a control that the user has left', async () => {
  control('b')?.focus();
  control('b')?.blur();
  row('a')?.remove();
  await Promise.resolve();
  expect(document.activeElement).toBe(document.body);
});
