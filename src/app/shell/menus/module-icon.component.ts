import { Component, computed, input } from '@angular/core';
import type { AppModuleRecord } from '@core/navigation/modules/module.model';
import { OrganiserIconDirective } from '@shared/icon/organiser-icon.directive';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

@Component({
  selector: 'pv-module-icon',
  imports: [ImageDimensionsPipe, OrganiserIconDirective, UnlessBrokenPipe],
  template: `
    @let record = module();
    @if (record.icon_toggle === 'text') {
      <span class="material-icons" [pvOrganiserIcon]="record.icon_text"></span>
    } @else if (record.icon_toggle === 'img' && (record.icon_img | imageDimensions: 24 : 24 | unlessBroken); as src) {
      <img alt="" width="24" height="24" [src]="src" />
    } @else if (fallbackToInitial()) {
      <b>{{ initial() }}</b>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      place-items: center;
      inline-size: 24px;
      block-size: 24px;
      overflow: hidden;
    }

    .material-icons {
      font-size: 22px;
    }

    img {
      object-fit: contain;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class ModuleIconComponent {
  readonly module = input.required<AppModuleRecord>();
  /** Shows the name's initial for a module without an icon. Set where the name itself is not visible. */
  readonly fallbackToInitial = input(false);

  protected readonly initial = computed(() => Array.from(this.module().name.trim())[0]);
}
