import { Component, computed, input } from '@angular/core';
import type { AppTheme } from '@core/app/app-settings.model';
import { cssUrl } from '@core/content/links/css-url';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

@Component({
  selector: 'pv-personal-agenda-header',
  imports: [PersonIconComponent, TranslatePipe, UnlessBrokenPipe],
  template: `
    <h1>{{ 'PERSONAL_AGENDA_TITLE' | translate }}</h1>
    <div class="branding" aria-hidden="true">
      <pv-person-icon [person]="person()" [srcSize]="200" />
      @if (theme()?.icon_image | unlessBroken; as icon) {
        <img class="circle" alt="" [src]="icon" />
      }
      <span class="circle badge"><span class="material-icons">event</span></span>
    </div>
    <div class="corner"><ng-content /></div>
  `,
  styleUrl: './personal-agenda-header.component.scss',
  host: { '[style.--picture]': 'picture()' },
})
export class PersonalAgendaHeaderComponent {
  readonly theme = input<AppTheme | null>();
  readonly person = input<PersonIdentity | null>();

  protected readonly picture = computed(() => cssUrl(this.theme()?.background_image));
}
