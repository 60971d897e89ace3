import { DestroyRef, Directive, ElementRef, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NgControl } from '@angular/forms';
import { ChatEmojiService } from './chat-emoji.service';

/** On an input or textarea with a form control: turns emoticons into emoji as they are typed. */
@Directive({ selector: 'input[pvTextEmojis], textarea[pvTextEmojis]' })
export class TextEmojisDirective implements OnInit {
  private readonly field = inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;
  private readonly ngControl = inject(NgControl);
  private readonly emojis = inject(ChatEmojiService);
  private readonly destroyRef = inject(DestroyRef);

  ngOnInit(): void {
    this.ngControl.valueChanges?.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((text: string | null) => {
      if (text) this.rewrite(text);
    });
  }

  private rewrite(text: string): void {
    const rewritten = this.emojis.replaceTextWithEmojis(text);
    if (rewritten === text) return;

    // Writing the value sends the caret to the end, which would scramble an edit in the middle of the text.
    const caret = this.emojis.replaceTextWithEmojis(text.slice(0, this.field.selectionEnd ?? undefined)).length;
    this.ngControl.control?.setValue(rewritten);
    this.field.setSelectionRange(caret, caret);
  }
}
