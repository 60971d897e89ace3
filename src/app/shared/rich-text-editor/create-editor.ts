import { sanitiseAttendeeHtml } from '@core/content/html/sanitise-attendee-html';
import { sanitiseToFragment } from '@core/content/html/sanitise-html';
import { Editor, Mark, Node, type EditorOptions } from '@tiptap/core';
import { Placeholder } from '@tiptap/extensions';
import { StarterKit } from '@tiptap/starter-kit';
import { PRESERVED_ATTRIBUTES, READ_ONLY_BLOCK } from './editor-html';

/** A mention in loaded text. The user can't edit the mention, but only delete it as a whole. */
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

/** Preserves styles that an organiser gave to parts of the text, such as a colour. */
const PreservedAttributes = Mark.create({
  name: 'preservedAttributes',
  excludes: '',
  addGlobalAttributes: () => [
    {
      types: ['preservedAttributes', 'paragraph'],
      attributes: Object.fromEntries(PRESERVED_ATTRIBUTES.map((name) => [name, { default: null }])),
    },
  ],
  parseHTML: () => PRESERVED_ATTRIBUTES.map((name) => ({ tag: `span[${name}]` })),
  renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes, 0],
});

/** Returns whether the caret is at the edge of a paragraph, directly next to a read-only block. */
function isNextToReadOnlyBlock({ state }: Editor, side: 'before' | 'after'): boolean {
  const { $from, empty } = state.selection;
  if (!empty || $from.depth !== 1) return false;
  const index = $from.index(0) + (side === 'before' ? -1 : 1);
  const edge = side === 'before' ? 0 : $from.parent.content.size;
  return $from.parentOffset === edge && state.doc.maybeChild(index)?.type.name === ReadOnlyBlock.name;
}

const ReadOnlyBlock = Node.create({
  name: 'readOnlyBlock',
  group: 'block',
  atom: true,
  // If these blocks were selectable, the editor would initially select a block at the start of the text, and typing
  // would replace the block.
  selectable: false,
  addAttributes: () => ({ html: { rendered: false, parseHTML: (element) => element.innerHTML } }),
  parseHTML: () => [{ tag: READ_ONLY_BLOCK }],
  renderHTML: ({ node }) => sanitiseToFragment(String(node.attrs['html']), 'organiser').firstElementChild ?? ['p'],
  // Sanitises the displayed block as strictly as an attendee's HTML. Otherwise, a style sheet or a form in the block
  // would affect the page around the editor.
  addNodeView:
    () =>
    ({ node }) => {
      const dom = document.createElement('div');
      // Omits videos, because the editor has no player.
      dom.append(sanitiseAttendeeHtml(String(node.attrs['html']), ':not(pv-video)'));
      return { dom };
    },
  // Next to a read-only block, Backspace and Delete do nothing. Otherwise, a key held too long would delete the block.
  // The user can still delete a selection that includes the block.
  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => isNextToReadOnlyBlock(editor, 'before'),
    Delete: ({ editor }) => isNextToReadOnlyBlock(editor, 'after'),
  }),
});

/** Creates an editor in which users can only add markup that the sanitiser allows for attendees. */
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
      PreservedAttributes,
      Mention,
      ReadOnlyBlock,
    ],
  });
}
