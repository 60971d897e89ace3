import { Service } from '@angular/core';

/**
 * Shows the system's permission prompts one after the other. iOS shows only one at a time, and counts the others as
 * denied.
 */
@Service()
export class PermissionPromptsService {
  private last: Promise<unknown> = Promise.resolve();

  ask<Result>(showPrompt: () => Promise<Result>): Promise<Result> {
    const result = this.last.then(showPrompt);
    this.last = result.catch(() => undefined);
    return result;
  }
}
