import { Component, computed, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { SearchService } from '@core/data/search/search.service';
import { injectSearchControl } from '@core/navigation/history/restored-search';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PopoverMenuService } from '@shared/popover-menu/popover-menu.service';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { GlyphButtonComponent } from '../../../ui/glyph-button.component';
import { UserBadgeContactsOrderEnum } from '../../data/badge-api.service';
import { UserBadgeContactsFacadeService } from '../../data/badge-contacts-facade.service';
import { UserBadgeContactsPageActions } from '../../data/badge-contacts.actions';
import { UserBadgeContactCardComponent } from '../../ui/badge-contact-card.component';

@Component({
  selector: 'pv-user-badge-contacts-page',
  imports: [
    GlyphButtonComponent,
    IonButton,
    IonContent,
    LoadStateComponent,
    ScrollLoaderComponent,
    SearchBarComponent,
    TranslatePipe,
    UserBadgeContactCardComponent,
  ],
  templateUrl: './badge-contacts-page.component.html',
})
export class UserBadgeContactsPageComponent {
  private readonly menus = inject(PopoverMenuService);

  protected readonly pendingActions = inject(PendingActions);
  protected readonly pageActions = UserBadgeContactsPageActions;
  protected readonly Order = UserBadgeContactsOrderEnum;
  protected readonly contacts = inject(UserBadgeContactsFacadeService);
  protected readonly searchControl = injectSearchControl();
  protected readonly page = toSignal(this.contacts.getPage(), { requireSync: true });

  protected readonly status = computed((): LoadStatus => {
    const { rows, loading, failed } = this.page();
    if (rows.length > 0) return 'loaded';
    if (loading) return 'loading';
    return failed ? 'failed' : 'loaded';
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.contacts.dispatch(this.pageActions.leavePage()));
    inject(SearchService)
      .getSearchObservable(this.searchControl)
      .pipe(takeUntilDestroyed())
      .subscribe((search) => this.contacts.dispatch(this.pageActions.submitSearch({ search })));
  }

  protected openMenu(event: Event, personId: number): void {
    const action = () => this.contacts.dispatch(this.pageActions.deleteContact({ personId }));
    this.menus.openMenu({ event, items: [{ label: 'USER_BADGE_CONTACTS_CARD_DELETE', icon: 'delete', action }] });
  }
}
