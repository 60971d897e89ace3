import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { COMPOSITION_BUFFER_MODE, FormControl, ReactiveFormsModule } from '@angular/forms';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { TranslatedLiveAnnouncerService } from '@core/app/i18n/translated-live-announcer.service';
import { readResource } from '@core/data/loading/read-resource';
import { SEARCH_DEBOUNCE_MS } from '@core/data/search/search.service';
import { fullName, searchableName } from '@core/people/full-name';
import type { PersonInline } from '@core/people/person-inline.model';
import { containsText } from '@core/util/text/contains-text';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { SearchFieldDirective } from '@shared/search-input/search-field.directive';
import { debounceTime, filter } from 'rxjs';
import { ChoiceRowComponent } from '../choice-row.component';
import { MeetingFormService } from '../meeting-form.service';
import { MeetingPeoplePaginationStore } from '../meeting-people-pagination.store';

const PAGE_SIZE = 20;

/** Selects people: a company's representatives or, from a paginated list, anyone who can be booked. */
@Component({
  selector: 'pv-meetings-paginated-people-select',
  imports: [
    ChoiceRowComponent,
    PersonIconComponent,
    PersonNameComponent,
    ReactiveFormsModule,
    ScrollLoaderComponent,
    SearchFieldDirective,
    TranslatePipe,
  ],
  providers: [{ provide: COMPOSITION_BUFFER_MODE, useValue: false }, MeetingPeoplePaginationStore],
  templateUrl: './people-select.component.html',
  styleUrl: './people-select.component.scss',
})
export class MeetingsPaginatedPeopleSelectComponent {
  private readonly announcer = inject(TranslatedLiveAnnouncerService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly injector = inject(Injector);
  private readonly meetingFormService = inject(MeetingFormService);
  protected readonly peoplePaginationStore = inject(MeetingPeoplePaginationStore);

  protected readonly fullName = fullName;

  readonly selectedPeople = input.required<readonly PersonInline[]>();
  readonly excludeIds = input<readonly (number | undefined)[]>([]);
  readonly companyId = input<number>();
  readonly changePerson = output<PersonInline[]>();

  private readonly opener = viewChild<ElementRef<HTMLElement>>('opener');
  private readonly searchInput = viewChild<ElementRef<HTMLElement>>('search');
  private readonly row = viewChild<string, ElementRef<HTMLElement>>('row', { read: ElementRef });

  protected readonly displayResults = signal(false);
  protected readonly searchControl = new FormControl('', { nonNullable: true });
  private readonly search = toSignal(this.searchControl.valueChanges, { initialValue: '' });
  protected readonly isPaged = computed(() => this.companyId() === undefined);
  protected readonly hasMore = computed(() => this.isPaged() && !this.peoplePaginationStore.hasReachedEnd());

  private readonly representatives = readResource({
    params: this.companyId,
    read: (companyId) => this.meetingFormService.getAvailableCompanyReps(companyId),
    suppressErrorToast: true,
  });

  protected readonly status = computed(() =>
    this.isPaged() ? this.peoplePaginationStore.status() : this.representatives.status(),
  );

  /** The people who match the search, including those who are already selected. */
  protected readonly matches = computed(() => {
    const people = this.isPaged() ? this.peoplePaginationStore.rows() : this.matchingRepresentatives();
    return people.filter(({ id }) => !this.excludeIds().includes(id));
  });
  protected readonly results = computed(() => {
    const selectedIds = this.selectedPeople().map(({ id }) => id);
    return this.matches().filter(({ id }) => !selectedIds.includes(id));
  });

  constructor() {
    effect(() => {
      this.companyId();
      untracked(() => this.reset());
    });

    this.searchControl.valueChanges
      .pipe(
        debounceTime(SEARCH_DEBOUNCE_MS),
        filter(() => this.isPaged()),
        takeUntilDestroyed(),
      )
      .subscribe((search) => {
        this.row()?.nativeElement.scrollTo({ left: 0 });
        this.peoplePaginationStore.initialise({ page: 1, limit: PAGE_SIZE, search });
      });
  }

  reset(): void {
    this.displayResults.set(false);
    if (this.searchControl.value) this.searchControl.reset();
    if (this.isPaged()) this.peoplePaginationStore.initialise({ page: 1, limit: PAGE_SIZE });
  }

  protected openResults(): void {
    if (this.status() === 'failed') this.readRetry.tryAgain();
    this.displayResults.set(true);
    this.focusAfterRender(this.searchInput);
  }

  protected closeResults(): void {
    this.displayResults.set(false);
    this.focusAfterRender(this.opener);
  }

  protected onSelectPerson(person: PersonInline, event: MouseEvent): void {
    // The pressed button disappears, so keyboard users continue in the search field. But after a tap, focusing that
    // field would open the on-screen keyboard.
    if (event.detail === 0) this.focusAfterRender(this.searchInput);
    this.changePerson.emit([...this.selectedPeople(), person]);
    this.announcer.announce('MEETINGS_PERSON_ADDED', { translateParams: { personName: fullName(person) } });
  }

  protected removeSelectedPerson(person: PersonInline): void {
    this.changePerson.emit(this.selectedPeople().filter(({ id }) => id !== person.id));
    this.focusAfterRender(this.opener);
  }

  private matchingRepresentatives() {
    const people = this.representatives.value() ?? [];
    return people.filter((person) => containsText(searchableName(person), this.search()));
  }

  private focusAfterRender(target: () => ElementRef<HTMLElement> | undefined): void {
    afterNextRender(() => target()?.nativeElement.focus(), { injector: this.injector });
  }
}
