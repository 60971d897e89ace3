import { Component } from '@angular/core';
import { ChallengesTabComponent } from './challenges-tab.component';

@Component({
  selector: 'pv-gamification-complete-page',
  imports: [ChallengesTabComponent],
  template: '<pv-challenges-tab list="completed" />',
  styleUrl: './scrolling-page.scss',
})
export class GamificationCompletePageComponent {}
