import { Component, inject, viewChild, type ElementRef } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { injectAppName } from '@core/app-core/current-app-name';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { PEOPLE_SEARCH } from '@core/people/people-search.token';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, debounceTime, fromEvent, of, startWith, switchMap } from 'rxjs';
import { LoadingSpinnerComponent } from '../../loading-spinner/loading-spinner.component';
import { LottieComponent } from '../../lottie/lottie.component';
import { PersonIconComponent } from '../../person-icon/person-icon.component';
import { PersonNameComponent } from '../../person-name/person-name.component';
import type { TaggedPerson } from '../mentions';

@Component({
  selector: 'pv-tagging-list',
  imports: [
    LoadingSpinnerComponent,
    LottieComponent,
    PersonIconComponent,
    PersonNameComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  templateUrl: './tagging-list.component.html',
  styleUrl: './tagging-list.component.scss',
})
export class TaggingListComponent {
  readonly overlay = inject<OverlayRef<TaggedPerson>>(OverlayRef);

  private readonly appName = injectAppName();
  private readonly findPeople = inject(PEOPLE_SEARCH);
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');
  private readonly firstRow = viewChild<ElementRef<HTMLElement>>('row');

  protected readonly search = new FormControl('', { nonNullable: true });
  /** Null after a failed search, until the next one. */
  protected readonly found = toSignal(
    this.search.valueChanges.pipe(
      debounceTime(300),
      startWith(''),
      switchMap((search) =>
        this.findPeople(this.appName(), { page: 1, search, limit: 10 }).pipe(catchError(() => of(null))),
      ),
    ),
  );

  constructor() {
    // Until the popover is shown, which on a slow phone takes a while, the field cannot take the focus.
    fromEvent(document, 'ionPopoverDidPresent')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.field()?.nativeElement.focus());
  }

  protected focusFirstRow(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.firstRow()?.nativeElement.focus();
  }
}
