import { HttpErrorResponse } from '@angular/common/http';

export function hasStatus(error: unknown, ...statuses: number[]): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && statuses.includes(error.status);
}

/** No answer came, or a 5xx. */
export function isServerError(error: unknown): boolean {
  return error instanceof HttpErrorResponse && (error.status === 0 || Math.floor(error.status / 100) === 5);
}
