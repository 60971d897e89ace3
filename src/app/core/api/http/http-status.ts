import { HttpErrorResponse } from '@angular/common/http';

export function hasStatus(error: unknown, ...statuses: number[]): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && statuses.includes(error.status);
}

export function isTooBusy(error: unknown): boolean {
  return hasStatus(error, 429, 503);
}

/** Whether the error is a 4xx response that a retry would not change. */
export function isPermanentError(error: unknown): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && Math.floor(error.status / 100) === 4 && !hasStatus(error, 408, 429);
}

export function isNetworkOrServerError(error: unknown): boolean {
  return error instanceof HttpErrorResponse && (error.status === 0 || Math.floor(error.status / 100) === 5);
}

export function isTransientError(error: unknown): boolean {
  return error instanceof HttpErrorResponse && !isPermanentError(error);
}
