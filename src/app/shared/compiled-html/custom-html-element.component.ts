import { Component, computed, input } from '@angular/core';
import { LightboxImageDirective } from './lightbox-image.directive';

const CustomHtmlElementType = { LightboxImage: 'lightbox-image' } as const;

/** Adds the behaviour selected by `type`, such as a lightbox, to its content. Renders nothing for an unknown type. */
@Component({
  selector: 'pv-custom-html-element',
  imports: [LightboxImageDirective],
  template: `
    @if (type() === types.LightboxImage) {
      <div pvLightboxImage [image]="image()"><ng-content /></div>
    }
  `,
  styles: ':host { display: block; }',
})
export class CustomHtmlElementComponent {
  readonly type = input<string>();
  /** JSON, such as `{"image": "…"}`. */
  readonly options = input('{}');

  protected readonly types = CustomHtmlElementType;
  protected readonly image = computed(() => readImageOption(this.options()));
}

function readImageOption(options: string): string | undefined {
  try {
    const { image } = JSON.parse(options) as { image?: unknown };
    return typeof image === 'string' ? image : undefined;
  } catch {
    return undefined;
  }
}
