import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * Shows that startup is slow or has failed, with a single button. Needs no font, image or Ionic component, because the
 * network may be down.
 */
@Component({
  selector: 'pv-start-failure',
  imports: [TranslatePipe],
  templateUrl: './start-failure.component.html',
  styleUrl: './start-failure.component.scss',
})
export class StartFailureComponent {
  readonly heading = input.required<string>();
  readonly buttonLabel = input.required<string>();
  readonly busy = input(false);
  readonly buttonClicked = output();
}
