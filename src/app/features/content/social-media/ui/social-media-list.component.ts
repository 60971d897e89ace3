import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '@shared/icon/icon.component';
import { ListRowComponent } from '@shared/list-row/list-row.component';
import type { SocialAccount } from '../data/social-accounts';

@Component({
  selector: 'pv-social-media-list',
  imports: [IconComponent, ListRowComponent, TranslatePipe],
  template: `
    <ul class="pv-stack">
      @for (account of accounts(); track account.label) {
        <li>
          <pv-list-row
            [name]="account.name"
            [screenReaderHint]="account.label | translate"
            [leavesApp]="!account.segments"
            (pressed)="accountClick.emit(account)"
          >
            <span class="pv-thumbnail"><pv-svg-icon [name]="account.network" /></span>
          </pv-list-row>
        </li>
      }
    </ul>
  `,
  styles: ':host { --pv-thumbnail-size: 48px; }',
})
export class SocialMediaListComponent {
  readonly accounts = input.required<readonly SocialAccount[]>();
  readonly accountClick = output<SocialAccount>();
}
