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
 * A form field whose value is HTML, or "" while it holds no text. Loading a value cleans it and changes nothing in the
 * form.
 */
@Component({
  selector: 'pv-rich-text-editor',
  imports: [TranslatePipe],
  templateUrl: './rich-text-editor.component.html',
  styleUrl: './rich-text-editor.component.scss',
  // The editor draws its own elements, which scoped styles would not reach.
  encapsulation: ViewEncapsulation.None,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => RichTextEditorComponent), multi: true }],
})
export class RichTextEditorComponent implements ControlValueAccessor, OnInit {
  /** The accessible name, already translated. */
  readonly label = input.required<string>();
  readonly placeholder = input('');
  readonly toolbar = input(true);
  /** Puts the caret after the text once the editor has loaded. */
  readonly autoFocus = input(false, { transform: booleanAttribute });

  protected readonly formats = FORMATS;
  protected readonly active = signal<string[]>([]);
  protected readonly disabled = signal(false);
  protected readonly editingLink = signal(false);

  private readonly destroyRef = inject(DestroyRef);
  private readonly toastService = inject(ToastService);
  private readonly surface = viewChild.required<ElementRef<HTMLElement>>('surface');
  private readonly linkField = viewChild<ElementRef<HTMLInputElement>>('linkField');
  private readonly editor = signal<Editor | undefined>(undefined);
  private readonly editorProps = computed(() => ({
    // A table has no place here, and its cells would run together: each becomes a paragraph.
    transformPastedHTML: (html: string) =>
      html
        .replace(/<\/?(?:table|t?body|thead|tfoot|tr|colgroup|col)\b[^>]*>/gi, '')
        .replace(/<(\/?)t[dh]\b[^>]*>/gi, '<$1div>'),
    attributes: { class: 'pv-rich-text', role: 'textbox', 'aria-multiline': 'true', 'aria-label': this.label() },
  }));
  private loaded = '';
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
    this.start().catch((error: unknown) => {
      console.warn('The editor could not be loaded.', error);
      this.toastService.error();
    });
  }

  writeValue(html: string | null): void {
    this.loaded = toEditorHtml(html);
    this.editor()?.chain().setMeta('addToHistory', false).setContent(this.loaded, { emitUpdate: false }).run();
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

  /** Gives the editor the focus, and types the text where the caret was, in place of as many characters before it. */
  insertText(text: string, replaced = 0): void {
    const editor = this.editor();
    if (!editor) return;
    editor.view.focus();
    const { tr, selection } = editor.state;
    if (text || replaced) editor.view.dispatch(tr.insertText(text, selection.from - replaced, selection.to));
  }

  protected toggle(format: Format): void {
    const editor = this.editor();
    if (editor) format.toggle(editor.chain().focus()).run();
  }

  protected toggleLink(): void {
    if (this.active().includes('link')) this.editor()?.chain().focus().unsetLink().run();
    else this.editingLink.update((editing) => !editing);
  }

  protected finishLink(typed: string, event: Event): void {
    // Enter must not submit the form around the editor, nor Escape close its dialog.
    event.preventDefault();
    event.stopPropagation();
    this.editingLink.set(false);
    const editor = this.editor();
    const text = typed.trim();
    editor?.view.focus();
    if (!editor || !text) return;

    const href = attendeeLink(text) || `https://${text}`;
    if (!editor.state.selection.empty) editor.commands.setLink({ href });
    else editor.commands.insertContent({ type: 'text', text, marks: [{ type: 'link', attrs: { href } }] });
  }

  private async start(): Promise<void> {
    const { createEditor } = await import('./create-editor');
    if (this.destroyRef.destroyed) return;
    const names = [...FORMATS.map(({ name }) => name), 'link'];
    this.editor.set(
      createEditor(() => this.placeholder(), {
        element: this.surface().nativeElement,
        content: this.loaded,
        autofocus: this.autoFocus() && 'end',
        editorProps: this.editorProps(),
        onUpdate: ({ editor }) => this.onChange?.(editor.isEmpty ? '' : fromEditorHtml(editor.getHTML())),
        onTransaction: ({ editor }) => this.active.set(names.filter((name) => editor.isActive(name))),
        onBlur: () => this.onTouched?.(),
      }),
    );
  }
}
