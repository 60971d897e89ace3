import { Service } from '@angular/core';
import { randomUuid } from '@core/util/text/random-uuid';

/** Makes the id under which a visitor's answers and votes are counted. */
@Service()
export class AnonymousTokenService {
  generateToken(): string {
    return randomUuid();
  }
}
