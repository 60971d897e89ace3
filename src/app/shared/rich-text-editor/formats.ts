import type { ChainedCommands } from '@tiptap/core';

export interface Format {
  /** The editor's name for the mark or node. */
  name: string;
  icon: string;
  label: string;
  toggle: (chain: ChainedCommands) => ChainedCommands;
}

export const FORMATS: Format[] = [
  { name: 'bold', icon: 'format_bold', label: 'EDITOR_BOLD', toggle: (chain) => chain.toggleBold() },
  { name: 'italic', icon: 'format_italic', label: 'EDITOR_ITALIC', toggle: (chain) => chain.toggleItalic() },
  {
    name: 'underline',
    icon: 'format_underlined',
    label: 'EDITOR_UNDERLINE',
    toggle: (chain) => chain.toggleUnderline(),
  },
  { name: 'strike', icon: 'strikethrough_s', label: 'EDITOR_STRIKE', toggle: (chain) => chain.toggleStrike() },
  {
    name: 'orderedList',
    icon: 'format_list_numbered',
    label: 'EDITOR_ORDERED_LIST',
    toggle: (chain) => chain.toggleOrderedList(),
  },
  {
    name: 'bulletList',
    icon: 'format_list_bulleted',
    label: 'EDITOR_BULLET_LIST',
    toggle: (chain) => chain.toggleBulletList(),
  },
];
