import { Component, input, output } from '@angular/core';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';

@Component({
  selector: 'pv-toolbar-right',
  imports: [PersonIconComponent, TooltipDirective, TranslatePipe],
  templateUrl: './toolbar-right.component.html',
  styleUrl: './toolbar-right.component.scss',
})
export class ToolbarRightComponent {
  readonly loggedInUser = input<AuthenticatedPerson | null>();
  readonly alertsBadge = input(0);
  readonly chatBadge = input(0);
  readonly popupOpen = input(false);
  readonly canChat = input(false);
  readonly isOffline = input(false);

  readonly chatClick = output();
  readonly alertsClick = output();
  readonly userClick = output();
}
