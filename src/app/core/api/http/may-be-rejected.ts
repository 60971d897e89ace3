import { HttpContext, HttpContextToken } from '@angular/common/http';

/** Whether the caller expects a 4xx response. The interceptors then neither show an error nor leave the page. */
export const MAY_BE_REJECTED = new HttpContextToken(() => false);

export const REJECTION_EXPECTED = new HttpContext().set(MAY_BE_REJECTED, true);
