import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readEach } from '@core/loading/read-latest';
import type { ActionCreator } from '@ngrx/store';

type Options<Trigger extends ActionCreator> = Parameters<typeof readEach<Trigger>>[0];

/** The body of an effect that writes. It outlives the page, and a second tap on a record sends nothing while it runs. */
export function writeEach<Trigger extends ActionCreator>({
  write,
  ...options
}: Omit<Options<Trigger>, 'read' | 'until'> & { write: Options<Trigger>['read'] }) {
  return readEach<Trigger>({ ...options, read: write, until: LOGIN_ENDED });
}
