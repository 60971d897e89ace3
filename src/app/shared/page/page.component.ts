import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { map } from 'rxjs';

/**
 * A column that fills the page. An event's own style sheet can select it by its class, which contains the module's id.
 */
@Component({
  selector: 'pv-page',
  template: '<ng-content />',
  styles: `
    :host {
      position: relative;
      display: flex;
      flex: 1;
      flex-direction: column;
      block-size: 100%;
      min-block-size: 0;
    }
  `,
  host: { '[class]': '"pv-module-" + moduleId()', '[attr.data-session-module-id]': 'moduleId()' },
})
export class PageComponent {
  protected readonly moduleId = toSignal(
    inject(ActivatedRoute).paramMap.pipe(map((params) => parseId(params.get('moduleId')) ?? 0)),
    { requireSync: true },
  );
}
