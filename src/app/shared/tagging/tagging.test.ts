import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { PEOPLE_SEARCH } from '@core/people/people-search.token';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { provideIonicAngular } from '@ionic/angular/provide';
import { setUpStore } from '@testing/store-test-bed';
import { of, throwError } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { page, userEvent, type Locator } from 'vitest/browser';
import { RichTextEditorComponent } from '../rich-text-editor/rich-text-editor.component';
import type { TaggedPerson } from './mentions';
import { RichTextTaggableInputDirective } from './rich-text-taggable-input.directive';
import { TaggableInputDirective } from './taggable-input.directive';

const ann = { id: 1, first_name: 'Ann', last_name: 'Lee' };
const mention = '<pv-tag data-tagged-ct="people" data-tagged-id="7">@Tom Ek</pv-tag>';

@Component({
  imports: [ReactiveFormsModule, RichTextEditorComponent, RichTextTaggableInputDirective, TaggableInputDirective],
  template: `
    <input pvTaggableInput aria-label="Comment" [formControl]="plain" (tagChanges)="tags = $event" />
    <pv-rich-text-editor pvRichTextTaggableInput label="Post" [formControl]="rich" (tagChanges)="tags = $event" />
  `,
})
class HostComponent {
  readonly plain = new FormControl('');
  readonly rich = new FormControl(`<p onclick="alert(1)">${mention}</p>`);
  tags: TaggedPerson[] = [];
}

describe('fields with mentions', () => {
  const comment = page.getByRole('textbox', { name: 'Comment' });
  const post = page.getByRole('textbox', { name: 'Post' });
  const search = page.getByRole('searchbox');
  let host: HostComponent;

  beforeEach(() => {
    const findPeople = (_: string, query: { search: string }) =>
      query.search ? of({ count: 1, results: [ann] }) : throwError(() => new Error('Offline'));
    setUpStore(
      provideIonicAngular({ mode: 'md', useSetInputAPI: true }),
      { provide: PEOPLE_SEARCH, useValue: findPeople },
      { provide: PEOPLE_VISIBILITY, useValue: signal({ first_name: true, last_name: true }) },
    );
    host = TestBed.createComponent(HostComponent).componentInstance;
  });

  /** Types without waiting for the picker, and then selects Ann. The field must get the focus back exactly once. */
  async function chooseAnn(field: Locator): Promise<void> {
    await userEvent.keyboard('ann');
    await expect.element(search).toHaveValue('ann');
    await expect.element(page.getByRole('button', { name: 'Ann Lee' })).toBeVisible();
    const onFocus = vi.fn();
    field.element().addEventListener('focus', onFocus);
    await userEvent.keyboard('{ArrowDown}{Enter}');
    await expect.element(search).not.toBeInTheDocument();
    await expect.element(field).toHaveFocus();
    expect(onFocus).toHaveBeenCalledOnce();
  }

  it('open the picker for an "@" at the start of a word, and insert the selected name', async () => {
    await userEvent.type(comment, 'a@b !{ArrowLeft}@');
    await chooseAnn(comment);
    await userEvent.keyboard(',');

    expect(host.plain.value).toBe('a@b @Ann Lee,!');
    expect(host.tags).toEqual([ann]);
  });

  it('keep the text typed after "@" if the user closes the picker without a selection', async () => {
    await userEvent.type(comment, 'Coffee @ noon');
    await expect.element(search).toHaveValue(' noon');
    await userEvent.keyboard('{Escape}');
    await expect.element(comment).toHaveFocus();
    await userEvent.keyboard('?');
    expect(host.plain.value).toBe('Coffee @ noon?');
  });

  it('sanitise loaded rich text, keep its mentions, and add formats, links and names', async () => {
    await expect.element(post).toHaveTextContent('@Tom Ek');
    expect(host.rich.dirty).toBe(false);

    await userEvent.type(post, '{End} @');
    await chooseAnn(post);
    await page.getByRole('button', { name: 'EDITOR_BOLD' }).click();
    await userEvent.keyboard('!');
    expect(host.rich.value).toBe(`<p>${mention} @Ann Lee<strong>!</strong></p>`);

    await page.getByRole('button', { name: 'EDITOR_LINK' }).click();
    await userEvent.type(page.getByRole('textbox', { name: 'EDITOR_LINK_ADDRESS' }), 'a.example{Enter}');
    expect(host.rich.value).toContain('<a href="https://a.example">');

    await userEvent.keyboard('{Control>}a{/Control}{Backspace}');
    expect(host.rich.value).toBe('');
  });
});
