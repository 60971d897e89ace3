import { Directive, ElementRef, inject, input, type OnInit } from '@angular/core';
import { RichTextEditorComponent } from '../rich-text-editor/rich-text-editor.component';
import type { TaggedPerson } from './mentions';
import { TaggableBaseDirective } from './taggable-base.directive';

@Directive({ selector: 'pv-rich-text-editor[pvRichTextTaggableInput]' })
export class RichTextTaggableInputDirective extends TaggableBaseDirective implements OnInit {
  /** The people that the loaded text mentions. */
  readonly existingTags = input<readonly TaggedPerson[]>([]);

  private readonly editor = inject(RichTextEditorComponent);
  private readonly host = inject<ElementRef<Element>>(ElementRef).nativeElement;

  ngOnInit(): void {
    this.tags = [...this.existingTags()];
  }

  protected anchor(): Element {
    const node = getSelection()?.anchorNode;
    return (node instanceof Element ? node : node?.parentElement) ?? this.host;
  }

  protected textBeforeCaret(): string {
    return this.editor.textBeforeCaret();
  }

  protected insertText(text: string, replacedLength: number): void {
    this.editor.insertText(text, replacedLength);
  }

  protected override onBeforeInput(event: InputEvent): void {
    // Ignores typing in the input for a link's URL, which is also inside the editor.
    if (!(event.target instanceof HTMLInputElement)) super.onBeforeInput(event);
  }
}
