import { Component, input, output } from '@angular/core';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';

@Component({
  selector: 'pv-activity-feed-submit-post',
  imports: [PersonIconComponent, TranslatePipe],
  templateUrl: './submit-post.component.html',
  styleUrl: './submit-post.component.scss',
  host: { class: 'pv-card' },
})
export class SubmitPostComponent {
  readonly loggedInUser = input.required<PersonIdentity>();
  readonly videoEnabled = input(false);

  readonly emptyPost = output();
  readonly checkInClicked = output();
  readonly addImageClicked = output();
  readonly addVideoClicked = output();
}
