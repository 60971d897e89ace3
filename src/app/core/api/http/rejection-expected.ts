import { HttpContext, HttpContextToken } from '@angular/common/http';

/** Whether the caller expects a 4xx response. The interceptors then neither show an error nor leave the page. */
export const IS_REJECTION_EXPECTED = new HttpContextToken(() => false);

export const REJECTION_EXPECTED = new HttpContext().set(IS_REJECTION_EXPECTED, true);
