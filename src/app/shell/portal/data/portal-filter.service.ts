import { inject, Service } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { presentOverlay } from '@core/overlays/dialogs/present-overlay';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { map, type Observable } from 'rxjs';
import { PORTAL_FILTERS } from './portal-filters';

const { all, feature, live, past, upcoming } = PORTAL_FILTERS;

@Service()
export class PortalFilterService {
  private readonly sheets = inject(ActionSheetController);
  private readonly text = injectText();

  /**
   * Opens the list of filters on subscription, and emits the name of the selected filter, or `undefined` if the user
   * cancels.
   */
  showFilter(current: string): Observable<string | undefined> {
    const create = () =>
      this.sheets.create({
        header: this.text(all),
        buttons: [
          ...[upcoming, feature, past, live, all].map((filterName) => ({
            text: this.text(filterName),
            data: filterName,
            ...(filterName === current && { cssClass: 'text-accent', htmlAttributes: { 'aria-current': 'true' } }),
          })),
          { text: this.text('CANCEL'), role: 'cancel' },
        ],
      });
    return presentOverlay<string>(create, 'onWillDismiss').pipe(map(({ data }) => data));
  }
}
