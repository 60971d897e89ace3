import { HttpErrorResponse } from '@angular/common/http';

export function hasStatus(error: unknown, ...statuses: number[]): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && statuses.includes(error.status);
}

/** The server refused the request for load. */
export function isTooBusy(error: unknown): boolean {
  return hasStatus(error, 429, 503);
}

/** The server has said no, and would say so again: neither the network nor its load is to blame. */
export function isRefusal(error: unknown): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && Math.floor(error.status / 100) === 4 && !hasStatus(error, 408, 429);
}

/** No answer came, or a 5xx. */
export function isServerError(error: unknown): boolean {
  return error instanceof HttpErrorResponse && (error.status === 0 || Math.floor(error.status / 100) === 5);
}

/** Whether another try may help: no answer came, or the server was too busy to give one. */
export function hasGotNoAnswer(error: unknown): boolean {
  return error instanceof HttpErrorResponse && !isRefusal(error);
}
