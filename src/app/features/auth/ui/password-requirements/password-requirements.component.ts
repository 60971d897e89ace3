import { Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormGroupDirective } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, map, startWith, switchMap } from 'rxjs';
import { ratePassword } from './password-strength';

/** A strength bar and a checklist for a password control of the enclosing form. */
@Component({
  selector: 'pv-password-requirements',
  imports: [TranslatePipe],
  templateUrl: './password-requirements.component.html',
  styleUrl: './password-requirements.component.scss',
})
export class PasswordRequirementsComponent {
  readonly controlName = input.required<string>();

  private readonly group = inject(FormGroupDirective);

  protected readonly rating = toSignal(
    toObservable(this.controlName).pipe(
      map((name) => this.group.form.get(name)),
      switchMap(
        (control) =>
          control?.statusChanges.pipe(
            startWith(control.status),
            map(() => ratePassword(control.errors)),
          ) ?? EMPTY,
      ),
    ),
  );
}
