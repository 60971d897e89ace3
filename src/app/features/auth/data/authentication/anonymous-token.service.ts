import { Service } from '@angular/core';
import { randomUuid } from '@core/util/text/random-uuid';

/** Generates the id that identifies a visitor's answers and votes. */
@Service()
export class AnonymousTokenService {
  generateToken(): string {
    return randomUuid();
  }
}
