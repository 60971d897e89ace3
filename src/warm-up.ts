import {
  Component,
  computed,
  createComponent,
  effect,
  input,
  output,
  Pipe,
  signal,
  type PipeTransform,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { createApplication } from '@angular/platform-browser';
import { BehaviorSubject, distinctUntilChanged, filter, map, merge, of, switchMap } from 'rxjs';

@Pipe({ name: 'text' })
class TextPipe implements PipeTransform {
  transform(value: unknown): string {
    return String(value);
  }
}

@Component({
  selector: 'pv-warm-up-row',
  imports: [TextPipe],
  template: `<span [attr.title]="row()" [class.first]="row() === 1" (click)="tapped.emit()">{{ row() | text }}</span
    ><ng-content />`,
  host: { role: 'listitem', '[class.even]': 'row() % 2 === 0' },
})
class RowComponent {
  readonly row = input.required<number>();
  readonly tapped = output();
}

@Component({
  selector: 'pv-warm-up',
  imports: [RowComponent],
  template: `
    @if (count() > 0) {
      @for (row of rows(); track row) {
        <pv-warm-up-row [row]="row" (tapped)="rows.set([row])">{{ count() }}</pv-warm-up-row>
      }
    } @else {
      <p>{{ count() }}</p>
    }
  `,
})
class WarmUpComponent {
  readonly rows = signal([1, 2, 3]);
  private readonly source$ = new BehaviorSubject(1).pipe(
    distinctUntilChanged(),
    switchMap((value) => merge(of(value), of(value + 1))),
    filter(Boolean),
    takeUntilDestroyed(),
  );
  private readonly last = toSignal(this.source$.pipe(map((value) => String(value))), { requireSync: true });
  protected readonly count = computed(() => this.rows().length * this.last().length);

  constructor() {
    effect(() => void this.count());
  }
}

/**
 * Renders a few invisible rows while the rest of the app loads, so that the browser compiles the framework's code
 * early. On a slow phone, this takes 100 ms or more.
 */
export async function warmUp(): Promise<void> {
  const app = await createApplication();
  const view = createComponent(WarmUpComponent, { environmentInjector: app.injector });
  app.attachView(view.hostView);
  app.tick();
  view.instance.rows.set([2, 3, 4]);
  app.tick();
  app.destroy();
}
