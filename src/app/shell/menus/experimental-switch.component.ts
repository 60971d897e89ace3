import { Component } from '@angular/core';
import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';

/** A switch for experimental features. Not translated, because only the platform's own staff see it. */
@Component({
  selector: 'pv-experimental-switch',
  template: `
    @if (isShown) {
      <button type="button" class="pv-menu-row" lang="en" (click)="toggle()">
        <span class="material-icons" aria-hidden="true">science</span>
        Turn experimental features {{ isOn ? 'off' : 'on' }}
      </button>
    }
  `,
})
export class ExperimentalSwitchComponent {
  protected readonly isShown = ExperimentalModeService.shouldShowExperimentalSwitch();
  protected readonly isOn = ExperimentalModeService.isExperimentalModeOn();

  protected toggle(): void {
    ExperimentalModeService.toggleExperimental();
  }
}
