import { sanitiseToFragment } from '@core/html/sanitise-html';
import { Editor, Node, type EditorOptions } from '@tiptap/core';
import { Placeholder } from '@tiptap/extensions';
import { StarterKit } from '@tiptap/starter-kit';
import { SET_APART } from './set-apart';

/** A mention in loaded text stays in one piece, and is written back as it came. */
const Mention = Node.create({
  name: 'mention',
  group: 'inline',
  inline: true,
  atom: true,
  addAttributes: () => ({
    'data-tagged-ct': { default: 'people' },
    'data-tagged-id': {},
    label: { rendered: false, parseHTML: (element) => element.textContent },
  }),
  parseHTML: () => [{ tag: 'pv-tag[data-tagged-id]' }],
  renderHTML: ({ node, HTMLAttributes }) => ['pv-tag', HTMLAttributes, String(node.attrs['label'])],
});

const SetApart = Node.create({
  name: 'setApart',
  group: 'block',
  atom: true,
  addAttributes: () => ({ html: { rendered: false, parseHTML: (element) => element.innerHTML } }),
  parseHTML: () => [{ tag: SET_APART }],
  renderHTML: ({ node }) => sanitiseToFragment(String(node.attrs['html']), 'organiser').firstElementChild ?? ['p'],
});

/** An editor that writes only what the sanitiser lets an attendee write. */
export function createEditor(placeholder: () => string, options: Partial<EditorOptions>): Editor {
  return new Editor({
    ...options,
    extensions: [
      StarterKit.configure({
        blockquote: false,
        code: false,
        codeBlock: false,
        heading: false,
        horizontalRule: false,
        trailingNode: false,
        link: { openOnClick: false, defaultProtocol: 'https', HTMLAttributes: { target: null, rel: null } },
      }),
      Placeholder.configure({ placeholder }),
      Mention,
      SetApart,
    ],
  });
}
