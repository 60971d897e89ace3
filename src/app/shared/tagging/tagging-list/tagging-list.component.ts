import { Component, ElementRef, inject, input, viewChild } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { COMPOSITION_BUFFER_MODE, ReactiveFormsModule, type FormControl } from '@angular/forms';
import { injectAppName } from '@core/app/current-app-name';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { PEOPLE_SEARCH } from '@core/people/people-search.token';
import { TranslatePipe } from '@ngx-translate/core';
import { asapScheduler, catchError, debounceTime, fromEvent, observeOn, of, startWith, switchMap } from 'rxjs';
import { LoadingSpinnerComponent } from '../../loading-spinner/loading-spinner.component';
import { LottieComponent } from '../../lottie/lottie.component';
import { PersonIconComponent } from '../../person-icon/person-icon.component';
import { PersonNameComponent } from '../../person-name/person-name.component';
import { SearchFieldDirective } from '../../search-input/search-field.directive';
import type { TaggedPerson } from '../mentions';

@Component({
  selector: 'pv-tagging-list',
  // Searches during IME composition too, because Korean and Vietnamese words stay in composition until the next key.
  providers: [{ provide: COMPOSITION_BUFFER_MODE, useValue: false }],
  imports: [
    LoadingSpinnerComponent,
    LottieComponent,
    PersonIconComponent,
    PersonNameComponent,
    ReactiveFormsModule,
    SearchFieldDirective,
    TranslatePipe,
  ],
  templateUrl: './tagging-list.component.html',
  styleUrl: './tagging-list.component.scss',
  host: { '(ionViewWillLeave)': 'disableFocusTrap()' },
})
export class TaggingListComponent {
  readonly overlay = inject<OverlayRef<TaggedPerson>>(OverlayRef);
  readonly search = input.required<FormControl<string | null>>();

  private readonly appName = injectAppName();
  private readonly findPeople = inject(PEOPLE_SEARCH);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');
  private readonly firstRow = viewChild<ElementRef<HTMLElement>>('row');

  /** `undefined` while a search is pending, and null after a failed search. */
  protected readonly foundPeople = toSignal(
    toObservable(this.search).pipe(
      switchMap(({ value, valueChanges }) => valueChanges.pipe(debounceTime(300), startWith(value))),
      switchMap((search) =>
        this.findPeople(this.appName(), { page: 1, search: search ?? '', limit: 10 }).pipe(
          catchError(() => of(null)),
          // Removes the previous results, which don't match the new search text.
          startWith(undefined),
        ),
      ),
    ),
  );

  constructor() {
    // When the picker opens, Ionic removes the focus from the text field and emits this event. Focuses the search field
    // in the same browser task, because letters typed while neither field has the focus would be lost.
    fromEvent(document, 'ionPopoverWillPresent')
      .pipe(observeOn(asapScheduler), takeUntilDestroyed())
      .subscribe(() => this.field()?.nativeElement.focus());
  }

  /**
   * Called when the popover starts to close, because the text field then gets the focus. Ionic's focus trap would take
   * the focus back until the popover has closed, and Safari would then move the caret to the start of the text.
   */
  protected disableFocusTrap(): void {
    this.host.closest('ion-popover')?.classList.add('ion-disable-focus-trap');
  }

  protected focusFirstRow(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.firstRow()?.nativeElement.focus();
  }
}
