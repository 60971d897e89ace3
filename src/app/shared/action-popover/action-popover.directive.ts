import { Directive, inject, input } from '@angular/core';
import type { ActionPopoverType } from './action-popover.model';
import { ActionPopoverService } from './action-popover.service';

@Directive({
  selector: '[pvActionPopover]',
  host: { '(click)': 'popovers.display(pvActionPopover(), actionContent(), $event)' },
})
export class ActionPopoverDirective {
  protected readonly popovers = inject(ActionPopoverService);

  readonly pvActionPopover = input.required<ActionPopoverType>();
  readonly actionContent = input.required<string>();
}
