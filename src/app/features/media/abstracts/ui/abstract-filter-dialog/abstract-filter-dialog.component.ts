import { Component, inject, input, linkedSignal } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { toggled } from '@core/util/collections/toggled';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalComponent } from '@shared/modal/modal.component';
import type { AbstractTag } from '../../data/abstract.model';

@Component({
  selector: 'pv-abstract-filter-dialog',
  imports: [IonButton, ModalComponent, TranslatePipe],
  template: `
    <pv-modal icon="filter_alt" header="ABSTRACTS_FILTER_DIALOG_LABEL" (closeClicked)="overlay.close()">
      <div class="body">
        @for (tag of filters(); track tag.id) {
          <label>
            <input type="checkbox" [checked]="selection().has(tag.id)" (change)="toggleFilter(tag.id)" />
            <span class="text">{{ tag.text }}</span>
            <span class="swatch" [style.background-color]="tag.background_colour"></span>
            <span class="swatch" [style.background-color]="tag.text_colour"></span>
          </label>
        }
      </div>
      <div class="footer">
        <ion-button fill="outline" (click)="clearFilters()">
          {{ 'ABSTRACTS_FILTER_DIALOG_CLEAR_BUTTON' | translate }}
        </ion-button>
        <ion-button (click)="applyFilters()">{{ 'ABSTRACTS_FILTER_DIALOG_SAVE_BUTTON' | translate }}</ion-button>
      </div>
    </pv-modal>
  `,
  styleUrl: './abstract-filter-dialog.component.scss',
})
export class AbstractFilterDialogComponent {
  readonly overlay = inject<OverlayRef<AbstractTag[]>>(OverlayRef);
  readonly filters = input.required<AbstractTag[]>();
  readonly selected = input.required<AbstractTag[]>();

  protected readonly selection = linkedSignal(() => new Set(this.selected().map(({ id }) => id)));

  protected toggleFilter(id: number): void {
    this.selection.update((selection) => toggled(selection, id));
  }

  protected clearFilters(): void {
    this.selection.set(new Set());
  }

  protected applyFilters(): void {
    this.overlay.close(this.filters().filter(({ id }) => this.selection().has(id)));
  }
}
