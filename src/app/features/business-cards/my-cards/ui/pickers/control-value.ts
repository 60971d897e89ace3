import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl, FormControl } from '@angular/forms';
import { map, of, startWith, switchMap } from 'rxjs';

/**
 * Returns a signal of the control's value. If `control` changes to another control, the signal changes to that
 * control's value.
 */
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

export function setDirtyValue<Value>(control: FormControl<Value>, value: Value): void {
  control.markAsDirty();
  control.setValue(value);
}
