import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { GamificationFacadeService } from '../data/gamification-facade.service';
import { injectModuleId } from './inject-module-id';

@Component({
  selector: 'pv-gamification-info-page',
  imports: [CompileHtmlDirective, IonContent, LoadStateComponent, TranslatePipe],
  template: `
    <ion-content>
      <pv-load-state class="pv-column" [status]="view().status">
        @if (view().challengeModule?.presenter_blurb; as blurb) {
          <div class="pv-card pv-card--padded" dir="auto" author="organiser" [pvCompileHtml]="blurb"></div>
        } @else {
          <p class="no-info pv-card pv-card--padded">{{ 'GAMIFICATION_NO_INFO' | translate }}</p>
        }
      </pv-load-state>
    </ion-content>
  `,
  styleUrl: './scrolling-page.scss',
  styles: '.no-info { margin: 0; font-style: italic; text-align: center; }',
})
export class GamificationInfoPageComponent {
  protected readonly view = inject(GamificationFacadeService).moduleView(injectModuleId());
}
