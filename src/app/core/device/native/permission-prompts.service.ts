import { Service } from '@angular/core';

/**
 * Shows the system's permission prompts one after the other. iOS shows only one at a time, and counts the others as
 * denied.
 */
@Service()
export class PermissionPromptsService {
  private last: Promise<unknown> = Promise.resolve();

  ask<Answer>(question: () => Promise<Answer>): Promise<Answer> {
    const answer = this.last.then(question);
    this.last = answer.catch(() => undefined);
    return answer;
  }
}
