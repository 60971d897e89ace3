import { inject, Service } from '@angular/core';
import { presentOverlay } from '@core/dialogs/present-overlay';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { TranslateService } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { PORTAL_FILTERS } from './portal-filters';

const { all, feature, live, past, upcoming } = PORTAL_FILTERS;

@Service()
export class PortalFilterService {
  private readonly sheets = inject(ActionSheetController);
  private readonly translate = inject(TranslateService);

  /** Opens the filter sheet on subscription, and emits the chosen filter, or nothing. */
  showFilter(current: string): Observable<string | undefined> {
    const text = (key: string) => this.translate.instant(key) as string;
    const create = () =>
      this.sheets.create({
        header: text(all),
        buttons: [
          ...[upcoming, feature, past, live, all].map((filterName) => ({
            text: text(filterName),
            data: filterName,
            ...(filterName === current && { cssClass: 'text-accent', htmlAttributes: { 'aria-current': 'true' } }),
          })),
          { text: text('CANCEL'), role: 'cancel' },
        ],
      });
    return presentOverlay<string>(create, 'onWillDismiss').pipe(map(({ data }) => data));
  }
}
