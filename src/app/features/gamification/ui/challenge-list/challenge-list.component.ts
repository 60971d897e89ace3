import { Component, input, output } from '@angular/core';
import { appendDimensions } from '@core/content/images/image-dimensions';
import { TranslatePipe } from '@ngx-translate/core';
import { SplitAroundPipe } from '@shared/pipes/split-around.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { Challenge } from '../../data/gamification.model';

@Component({
  selector: 'pv-challenge-list',
  imports: [SplitAroundPipe, TranslatePipe, UnlessBrokenPipe],
  templateUrl: './challenge-list.component.html',
  styleUrl: './challenge-list.component.scss',
})
export class ChallengeListComponent {
  readonly challenges = input.required<Challenge[]>();
  readonly challengeClick = output<{ challengeId: number }>();

  protected thumbnail(image: string): string {
    return appendDimensions(image, 160, 64);
  }
}
