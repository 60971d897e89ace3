import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { toggled } from '@core/util/collections/toggled';
import { TranslatePipe } from '@ngx-translate/core';
import { FilterModeEnum, type AgendaFilter, type FilterOptions } from '../../data/agenda.model';
import { buildTrackTree, isPartlySelected, toggleTrack } from '../../data/track-tree';

/** The dialog for the agenda's filter. Its result is the new filter, or `undefined` if the user cancels. */
@Component({
  selector: 'pv-filter',
  imports: [TranslatePipe],
  templateUrl: './filter.component.html',
  styleUrl: './filter.component.scss',
})
export class FilterComponent {
  readonly currentFilter = input.required<AgendaFilter>();
  readonly options = input.required<FilterOptions>();
  readonly overlay = inject<OverlayRef<AgendaFilter>>(OverlayRef);

  protected readonly modes = [
    { value: FilterModeEnum.Additive, label: 'AGENDA_FILTER_CONTAINING_BUTTON' },
    { value: FilterModeEnum.Subtractive, label: 'AGENDA_FILTER_ONLY_BUTTON' },
  ];
  protected readonly tree = computed(() => buildTrackTree(this.options().tracks));
  protected readonly mode = linkedSignal(() => this.currentFilter().filterMode);
  protected readonly tracks = linkedSignal(() => new Set(this.currentFilter().filters));
  protected readonly locations = linkedSignal(() => new Set(this.currentFilter().locations));
  protected readonly openParents = signal(new Set<number>());

  protected readonly isPartlySelected = isPartlySelected;
  protected readonly toggled = toggled;
  protected readonly toggleTrack = toggleTrack;

  /** Drops the ids of tracks and locations that the agenda no longer offers. These may come from an old link. */
  protected save(): void {
    const offered = (options: { id: number }[], selectedIds: Set<number>) =>
      options.map(({ id }) => id).filter((id) => selectedIds.has(id));
    this.overlay.close({
      filterMode: this.mode(),
      filters: offered(this.options().tracks, this.tracks()),
      locations: offered(this.options().locations, this.locations()),
    });
  }
}
