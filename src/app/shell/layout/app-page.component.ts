import { Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { NavigationFacadeService } from '@core/navigation/navigation-facade.service';
import { NavigationUiActions } from '@core/navigation/navigation-ui.actions';

@Component({
  selector: 'pv-app-page',
  imports: [RouterOutlet],
  template: '<main class="app__body" tabindex="-1"><router-outlet /></main>',
})
export class AppPageComponent {
  constructor() {
    inject(NavigationFacadeService).dispatch(NavigationUiActions.created());
  }
}
