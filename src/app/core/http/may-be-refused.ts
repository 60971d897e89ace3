import { HttpContext, HttpContextToken } from '@angular/common/http';

/** Whether a refusal is an answer like any other, of which the user is not told. */
export const REFUSAL_ANSWERS = new HttpContextToken(() => false);

export const MAY_BE_REFUSED = new HttpContext().set(REFUSAL_ANSWERS, true);
