import { HttpErrorResponse } from '@angular/common/http';

export function messageOf(error: unknown): string | undefined {
  return error instanceof HttpErrorResponse || error instanceof Error ? error.message : undefined;
}
