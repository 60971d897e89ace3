import { Service } from '@angular/core';

/**
 * Shows the system's permission prompts one after the other. iOS shows only one at a time, and treats the others as
 * denied.
 */
@Service()
export class PermissionPromptsService {
  private lastPrompt: Promise<unknown> = Promise.resolve();

  ask<Result>(showPrompt: () => Promise<Result>): Promise<Result> {
    const result = this.lastPrompt.then(showPrompt);
    this.lastPrompt = result.catch(() => undefined);
    return result;
  }
}
