import { expect, it } from 'vitest';
import { createEditor } from './create-editor';
import { setApart } from './set-apart';

it.each([
  ['<h2>My talks</h2><p>I design streets</p>', '<h2>My talks</h2><p>I design streets!</p>'],
  ['<p>Me: <img src="/me.png"></p><p><b>Hi</b></p>', '<p>Me: <img src="/me.png"></p><p><strong>Hi!</strong></p>'],
  ['<p style="color: red">Speaker</p>', '<p style="color: red">Speaker</p><p>!</p>'],
  ['<div>One</div><div><span>Two</span></div>', '<p>One</p><p>Two!</p>'],
  ['<h2 onclick="alert()">Hi</h2>', '<h2>Hi</h2><p>!</p>'],
])('an edit of %s leaves what the editor cannot write', (stored, saved) => {
  const editor = createEditor(() => '', { content: setApart(stored) });
  editor.chain().setTextSelection(editor.state.doc.content.size).insertContent('!').run();
  expect(editor.getHTML()).toBe(saved);
  editor.destroy();
});
