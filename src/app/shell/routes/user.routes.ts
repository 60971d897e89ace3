import type { Routes } from '@angular/router';

/** The pages at `/{app}/user/…`. Sorted, a `lazyPage` a line. */
// prettier-ignore
export const USER_ROUTES: Routes = [
];
