import { Component, input, output, signal } from '@angular/core';
import type { SearchControl } from '@core/data/search/search-control';
import { TranslatePipe } from '@ngx-translate/core';
import { BusinessCardSkeletonComponent } from '@shared/business-card/business-card-skeleton.component';
import { BusinessCardComponent } from '@shared/business-card/business-card.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { SearchInputComponent } from '@shared/search-input/search-input.component';
import type { BusinessCardRequest } from '../../../data/business-card.model';
import { GlyphButtonComponent } from '../../../ui/glyph-button.component';
import type { CardsPageState } from '../../data/cards-page.reducer';
import { BusinessCardContactsOrderingEnum, type ContactsOrdering } from '../../data/user-business-cards-api.service';
import { ListHeadingComponent } from '../list-heading.component';

/** The contacts' cards as a stack. The selected contact is projected above the stack. */
@Component({
  selector: 'pv-user-business-cards-contacts-list',
  imports: [
    BusinessCardComponent,
    BusinessCardSkeletonComponent,
    GlyphButtonComponent,
    ListHeadingComponent,
    LoadStateComponent,
    ScrollLoaderComponent,
    SearchInputComponent,
    TranslatePipe,
  ],
  templateUrl: './contacts-list.component.html',
  styleUrl: './contacts-list.component.scss',
})
export class ContactsListComponent {
  readonly list = input.required<CardsPageState['contacts']>();
  /** All loaded contacts except the selected contact. */
  readonly otherContacts = input.required<BusinessCardRequest[]>();
  readonly downloading = input(false);
  readonly searchControl = input.required<SearchControl>();

  readonly selectContact = output<BusinessCardRequest>();
  readonly loadMore = output();
  readonly downloadClicked = output();
  readonly searchClicked = output();
  readonly orderingClicked = output<ContactsOrdering>();

  /**
   * Whether the search field takes the focus when it appears. Set when the user presses the search button, but not when
   * the browser's Back button restores an open search field.
   */
  protected readonly searchTakesFocus = signal(false);
  protected readonly Ordering = BusinessCardContactsOrderingEnum;
  protected readonly placeholders = [0, 1, 2, 3, 4];

  /**
   * Returns the parts of the name that the card doesn't show. The template adds them as hidden text, so that the
   * button's label contains the full name.
   */
  protected unprintedName({ card: { design, profile } }: BusinessCardRequest): string {
    return (['first_name', 'last_name'] as const)
      .filter((part) => !design.profile_fields?.includes(part))
      .map((part) => profile[part])
      .join(' ');
  }
}
