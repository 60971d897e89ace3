import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl, FormControl } from '@angular/forms';
import { map, of, startWith, switchMap } from 'rxjs';

/** Follows the value of whichever control the signal holds. */
export function controlValue<Value>(
  control: Signal<(Pick<AbstractControl<unknown>, 'valueChanges'> & { getRawValue(): Value }) | null>,
): Signal<Value | undefined> {
  return toSignal(
    toObservable(control).pipe(
      switchMap(
        (current) =>
          current?.valueChanges.pipe(
            startWith(null),
            map(() => current.getRawValue()),
          ) ?? of(undefined),
      ),
    ),
  );
}

/** Sets a value as if it had been typed, so that the form counts as changed. */
export function setDirtyValue<Value>(control: FormControl<Value>, value: Value): void {
  control.markAsDirty();
  control.setValue(value);
}
