import { expect, it } from 'vitest';
import { createEditor } from './create-editor';
import { fromEditorHtml, toEditorHtml } from './editor-html';

it.each([
  ['<h2>My talks</h2><p>I design streets</p>', '<h2>My talks</h2><p>I design streets!</p>'],
  ['<p>Me: <img src="/me.png"></p><p><b>Hi</b></p>', '<p>Me: <img src="/me.png"></p><p><strong>Hi!</strong></p>'],
  ['<p class="lead" style="color: red">Speaker</p>', '<p class="lead" style="color: red">Speaker!</p>'],
  ['<p>I <span style="color: red">design</span></p>', '<p>I <span style="color: red">design!</span></p>'],
  ['<div style="color: red">Speaker</div>', '<div style="color: red">Speaker</div><p>!</p>'],
  ['<div>One</div><div><span>Two</span></div>', '<p>One</p><p>Two!</p>'],
  ['<b style="font-weight:normal;" id="docs-1"><p>One</p><p>Two</p></b>', '<p>One</p><p>Two!</p>'],
  ['<h2 onclick="alert()">Hi</h2>', '<h2>Hi</h2><p>!</p>'],
])('editing %s keeps the markup that the editor does not support', (stored, saved) => {
  const editor = createEditor(() => '', { content: toEditorHtml(stored) });
  editor.chain().setTextSelection(editor.state.doc.content.size).insertContent('!').run();
  expect(editor.view.dom.querySelector('[style]')).toBeNull();
  expect(fromEditorHtml(editor.getHTML())).toBe(saved);
  editor.destroy();
});

it('typing and deleting next to a read-only block keep it, and its styles do not affect the page', () => {
  const stored = '<form><style>p { display: none }</style><h2 style="position: fixed">My talks</h2></form><p>a</p>';
  const editor = createEditor(() => '', { content: toEditorHtml(stored) });
  expect(editor.view.dom.querySelector('style, form, [style]')).toBeNull();
  expect(editor.view.dom.textContent).toBe('My talksa');

  editor.view.dispatch(editor.state.tr.insertText('b'));
  for (const key of ['Backspace', 'Backspace', 'Backspace']) editor.commands.keyboardShortcut(key);
  expect(editor.getHTML()).toBe(stored.replace('<p>a</p>', '<p>ba</p>'));
  editor.destroy();
});
