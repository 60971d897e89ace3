import { Component, computed, effect, inject, input, linkedSignal, model, output } from '@angular/core';
import { BrandingService } from '@core/app/branding/branding.service';
import { LocationChipsComponent } from '@features/maps/ui/location-chips.component';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import type { EnabledFeatures } from '../../data/agenda.model';
import { placesLeft } from '../../data/places-left';
import { sessionColours } from '../../data/session-colours';
import type { ExpandedSession, SessionListItem } from '../../data/session.model';
import { CardInfoComponent } from '../card-info/card-info.component';
import { TicketButtonComponent } from '../ticket-button/ticket-button.component';
import { TrackChipsComponent } from '../track-chips.component';

const FEATURES: { icon: string; label: string; has: (session: SessionListItem) => unknown }[] = [
  { icon: 'ondemand_video', label: 'AGENDA_CARDS_FEATURES_MEDIA', has: ({ video, livestream }) => video ?? livestream },
  { icon: 'chat', label: 'AGENDA_CARDS_FEATURES_CHAT', has: ({ chat_enabled }) => chat_enabled },
  { icon: 'poll', label: 'AGENDA_CARDS_FEATURES_POLLING', has: ({ livepoll }) => livepoll },
  { icon: 'question_answer', label: 'AGENDA_CARDS_FEATURES_QANDA', has: ({ qanda }) => qanda },
];

@Component({
  selector: 'pv-agenda-card',
  imports: [
    CardInfoComponent,
    DateFormatPipe,
    ImageDimensionsPipe,
    LocationChipsComponent,
    TicketButtonComponent,
    TooltipDirective,
    TrackChipsComponent,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './agenda-card.component.html',
  styleUrl: './agenda-card.component.scss',
  host: {
    '[class.flat-styling]': 'flatStyling()',
    '[class.coloured]': 'colours().background || colours().text',
    '[style.--background]': 'colours().background',
    '[style.--color]': 'colours().text',
  },
})
export class AgendaCardComponent {
  private readonly theme = inject(BrandingService).theme;

  readonly session = input.required<SessionListItem>();
  readonly expandedSession = input<ExpandedSession>();
  readonly enabledFeatures = input.required<EnabledFeatures>();
  readonly showTicket = input(true);
  readonly showDate = input(false);
  readonly isInPersonalAgenda = input(false);
  readonly isOnNow = input(false);
  readonly isTogglingInProgress = input(false);
  readonly flatStyling = input(false);
  readonly expanded = model(false);

  readonly sessionClick = output();
  readonly ticketClick = output();
  /** Emits when the card is expanded and `expandedSession` is absent, so that the parent loads the details. */
  readonly sessionExpanded = output();

  /** Keeps the previous details until the new details are loaded. */
  protected readonly details = linkedSignal<ExpandedSession | undefined, ExpandedSession | undefined>({
    source: this.expandedSession,
    computation: (newest, previous) => newest ?? previous?.value,
  });

  protected readonly colours = computed(() => sessionColours(this.session(), this.theme()?.list_item_background_color));
  protected readonly placesLeft = computed(() => placesLeft(this.session()));
  protected readonly features = computed(() =>
    this.enabledFeatures().expand_show_features ? FEATURES.filter(({ has }) => has(this.session())) : [],
  );

  constructor() {
    effect(() => {
      if (this.expanded() && !this.expandedSession()) this.sessionExpanded.emit();
    });
  }
}
