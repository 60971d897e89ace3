import { HttpErrorResponse } from '@angular/common/http';
import { TimeoutError } from 'rxjs';

/** What those hear who have waited for long enough. The request goes on, and its answer still counts. */
export class NoAnswerYet extends HttpErrorResponse {
  /** Where a video does not play, the page shows this. */
  override readonly message = 'No answer yet';

  constructor() {
    super({ status: 0, statusText: 'No answer yet' });
  }
}

export function hasStatus(error: unknown, ...statuses: number[]): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && statuses.includes(error.status);
}

/** The server has said no, and would say so again: neither the network nor its load is to blame. */
export function isRefusal(error: unknown): error is HttpErrorResponse {
  return error instanceof HttpErrorResponse && Math.floor(error.status / 100) === 4 && !hasStatus(error, 408, 429);
}

/** No answer came, or a 5xx. */
export function isServerError(error: unknown): boolean {
  return error instanceof HttpErrorResponse && (error.status === 0 || Math.floor(error.status / 100) === 5);
}

/** Whether another try may help: no answer came, or not yet, or the server was too busy to give one. */
export function hasGotNoAnswer(error: unknown): boolean {
  return error instanceof TimeoutError || (error instanceof HttpErrorResponse && !isRefusal(error));
}
