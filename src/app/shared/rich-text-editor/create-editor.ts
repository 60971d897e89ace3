import { sanitiseAttendeeHtml } from '@core/content/html/sanitise-attendee-html';
import { sanitiseToFragment } from '@core/content/html/sanitise-html';
import { Editor, Mark, Node, type EditorOptions } from '@tiptap/core';
import { Placeholder } from '@tiptap/extensions';
import { StarterKit } from '@tiptap/starter-kit';
import { PRESERVED_ATTRIBUTES, READ_ONLY_BLOCK } from './editor-html';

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

/** A colour or a size that an organiser gave to some words. */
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

/** Whether the caret is at the edge of a paragraph, right beside a read-only block. */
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
  // Typing would replace a selected block, and the editor starts with the first one selected.
  selectable: false,
  addAttributes: () => ({ html: { rendered: false, parseHTML: (element) => element.innerHTML } }),
  parseHTML: () => [{ tag: READ_ONLY_BLOCK }],
  renderHTML: ({ node }) => sanitiseToFragment(String(node.attrs['html']), 'organiser').firstElementChild ?? ['p'],
  // It is drawn as readers see it: a style sheet or a form in it would reach the page around the editor.
  addNodeView:
    () =>
    ({ node }) => {
      const dom = document.createElement('div');
      // A video has no player here.
      dom.append(sanitiseAttendeeHtml(String(node.attrs['html']), ':not(pv-video)'));
      return { dom };
    },
  // Deleting beside the block does not remove it, or a key held too long would. A selection that includes it does.
  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => isNextToReadOnlyBlock(editor, 'before'),
    Delete: ({ editor }) => isNextToReadOnlyBlock(editor, 'after'),
  }),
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
      PreservedAttributes,
      Mention,
      ReadOnlyBlock,
    ],
  });
}
