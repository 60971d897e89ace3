import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * Says that the app could not start, with one way on. The network may be gone, so it needs no font, picture or Ionic.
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
