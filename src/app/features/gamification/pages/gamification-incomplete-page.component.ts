import { Component } from '@angular/core';
import { ChallengesTabComponent } from './challenges-tab.component';

@Component({
  selector: 'pv-gamification-incomplete-page',
  imports: [ChallengesTabComponent],
  template: '<pv-challenges-tab list="incomplete" />',
  styleUrl: './scrolling-page.scss',
})
export class GamificationIncompletePageComponent {}
