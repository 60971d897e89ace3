import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  forwardRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  type ElementRef,
  type OnInit,
  ViewEncapsulation,
} from '@angular/core';
import { NG_VALUE_ACCESSOR, type ControlValueAccessor } from '@angular/forms';
import { attendeeLink } from '@core/content/links/safe-url';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { TranslatePipe } from '@ngx-translate/core';
import type { Editor } from '@tiptap/core';
import { fromEditorHtml, toEditorHtml } from './editor-html';
import { FORMATS, type Format } from './formats';

/**
 * A form field whose value is HTML, or "" if it contains no text. Sanitises the HTML that it displays, but changes the
 * form's value only when the user edits the text.
 */
@Component({
  selector: 'pv-rich-text-editor',
  imports: [TranslatePipe],
  templateUrl: './rich-text-editor.component.html',
  styleUrl: './rich-text-editor.component.scss',
  // The editor creates its own elements, so scoped styles wouldn't apply to them.
  encapsulation: ViewEncapsulation.None,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => RichTextEditorComponent), multi: true }],
})
export class RichTextEditorComponent implements ControlValueAccessor, OnInit {
  /** The accessible name, already translated. */
  readonly label = input.required<string>();
  readonly placeholder = input('');
  readonly toolbar = input(true);
  /** Puts the caret at the end of the text when the editor has loaded. */
  readonly autoFocus = input(false, { transform: booleanAttribute });

  protected readonly formats = FORMATS;
  protected readonly active = signal<string[]>([]);
  protected readonly disabled = signal(false);
  protected readonly isEditingLink = signal(false);

  private readonly destroyRef = inject(DestroyRef);
  private readonly toastService = inject(ToastService);
  private readonly surface = viewChild.required<ElementRef<HTMLElement>>('surface');
  private readonly linkField = viewChild<ElementRef<HTMLInputElement>>('linkField');
  private readonly editor = signal<Editor | undefined>(undefined);
  private readonly editorProps = computed(() => ({
    // Turns each cell of a pasted table into a paragraph. The editor doesn't support tables, and would join the text of
    // all cells.
    transformPastedHTML: (html: string) =>
      html
        .replace(/<\/?(?:table|t?body|thead|tfoot|tr|colgroup|col)\b[^>]*>/gi, '')
        .replace(/<(\/?)t[dh]\b[^>]*>/gi, '<$1div>'),
    attributes: { class: 'pv-rich-text', role: 'textbox', 'aria-multiline': 'true', 'aria-label': this.label() },
  }));
  private loadedHtml = '';
  private onChange?: (html: string) => void;
  private onTouched?: () => void;

  constructor() {
    effect(() => {
      const editor = this.editor();
      const editable = !this.disabled();
      const editorProps = this.editorProps();
      untracked(() => editor?.setOptions({ editable, editorProps }));
    });
    afterRenderEffect(() => this.linkField()?.nativeElement.focus());
    this.destroyRef.onDestroy(() => this.editor()?.destroy());
  }

  ngOnInit(): void {
    this.loadEditor().catch((error: unknown) => {
      console.warn('The editor could not be loaded.', error);
      this.toastService.error();
    });
  }

  writeValue(html: string | null): void {
    this.loadedHtml = toEditorHtml(html);
    this.editor()?.chain().setMeta('addToHistory', false).setContent(this.loadedHtml, { emitUpdate: false }).run();
  }

  registerOnChange(onChange: (html: string) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(disabled: boolean): void {
    this.disabled.set(disabled);
  }

  /** The text of the caret's paragraph, up to the caret. */
  textBeforeCaret(): string {
    const caret = this.editor()?.state.selection.$from;
    return caret?.parent.textBetween(0, caret.parentOffset, undefined, ' ') ?? '';
  }

  /** Focuses the editor and inserts the text at the caret, replacing the `replacedLength` characters before it. */
  insertText(text: string, replacedLength = 0): void {
    const editor = this.editor();
    if (!editor) return;
    editor.view.focus();
    const { tr, selection } = editor.state;
    if (text || replacedLength)
      editor.view.dispatch(tr.insertText(text, selection.from - replacedLength, selection.to));
  }

  protected toggle(format: Format): void {
    const editor = this.editor();
    if (editor) format.toggle(editor.chain().focus()).run();
  }

  protected toggleLink(): void {
    if (this.active().includes('link')) this.editor()?.chain().focus().unsetLink().run();
    else this.isEditingLink.update((editing) => !editing);
  }

  protected finishLink(address: string, event: Event): void {
    // Prevents Enter from submitting the form around the editor, and Escape from closing the dialog around it.
    event.preventDefault();
    event.stopPropagation();
    this.isEditingLink.set(false);
    const editor = this.editor();
    const text = address.trim();
    editor?.view.focus();
    if (!editor || !text) return;

    const href = attendeeLink(text) || `https://${text}`;
    if (!editor.state.selection.empty) editor.commands.setLink({ href });
    else editor.commands.insertContent({ type: 'text', text, marks: [{ type: 'link', attrs: { href } }] });
  }

  private async loadEditor(): Promise<void> {
    const { createEditor } = await import('./create-editor');
    if (this.destroyRef.destroyed) return;
    const names = [...FORMATS.map(({ name }) => name), 'link'];
    this.editor.set(
      createEditor(() => this.placeholder(), {
        element: this.surface().nativeElement,
        content: this.loadedHtml,
        autofocus: this.autoFocus() && 'end',
        editorProps: this.editorProps(),
        onUpdate: ({ editor }) => this.onChange?.(editor.isEmpty ? '' : fromEditorHtml(editor.getHTML())),
        onTransaction: ({ editor }) => this.active.set(names.filter((name) => editor.isActive(name))),
        onBlur: () => this.onTouched?.(),
      }),
    );
  }
}
