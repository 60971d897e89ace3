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
  ['a row that moves up', 'c', () => row('a')?.before(row('c') ?? ''), () => control('c')],
  ['a row that goes', 'b', () => row('b')?.remove(), () => row('c')],
  ['the last row', 'c', () => row('c')?.remove(), () => row('b')],
  ['all rows at once', 'b', () => row('b')?.parentElement?.remove(), () => box],
  ['a control that goes alone', 'b', () => control('b')?.remove(), () => row('b')],
  ['a control that is disabled', 'b', () => control('b')?.setAttribute('disabled', ''), () => row('b')],
  ['another row', 'b', () => row('a')?.remove(), () => control('b')],
])('%s leaves the focus in the list', async (_, id, change, heir) => {
  const expected = () => expect(document.activeElement).toBe(heir());
  control(id)?.focus();
  change();
  await Promise.resolve();
  expected();
});

it('lets go after a tap elsewhere', async () => {
  control('b')?.focus();
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  control('b')?.blur();
  row('b')?.remove();
  await Promise.resolve();
  expect(document.activeElement).toBe(document.body);
});

it('lets go of a field that its user has left', async () => {
  control('b')?.focus();
  control('b')?.blur();
  row('a')?.remove();
  await Promise.resolve();
  expect(document.activeElement).toBe(document.body);
});
