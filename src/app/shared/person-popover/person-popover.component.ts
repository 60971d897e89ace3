import { Component, computed, inject, input } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { readResource } from '@core/data/loading/read-resource';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '../person-icon/person-icon.component';
import { PersonNameComponent } from '../person-name/person-name.component';
import { PersonPopoverApiService, type MinimalPerson } from './person-popover-api.service';

/** Shows the fields of `person` immediately, and the complete data when the server has responded. */
@Component({
  selector: 'pv-person-popover',
  imports: [PersonIconComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './person-popover.component.html',
  styleUrl: './person-popover.component.scss',
})
export class PersonPopoverComponent {
  readonly overlay = inject<OverlayRef<void>>(OverlayRef);
  readonly person = input.required<MinimalPerson & { id: number }>();

  private readonly api = inject(PersonPopoverApiService);
  private readonly appName = injectAppName();
  private readonly routing = inject(AppRoutingFacadeService);
  private readonly fetched = readResource({
    params: () => this.person().id,
    read: (id) => this.api.getMinimalPerson(this.appName(), id),
    suppressErrorToast: true,
  });

  protected readonly displayedPerson = computed(() => this.fetched.value() ?? this.person());

  protected goToProfile(): void {
    this.routing.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, this.person().id] }));
    this.overlay.close();
  }
}
