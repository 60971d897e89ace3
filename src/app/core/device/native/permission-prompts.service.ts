import { Service } from '@angular/core';

/**
 * Has the system's questions, such as whether the app may send notifications, take turns. iOS shows one at a time, and
 * counts the others as refused.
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
