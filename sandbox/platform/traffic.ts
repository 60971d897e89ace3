export interface LoggedRequest {
  method: string;
  /** Path and query. */
  url: string;
  headers: Record<string, string>;
  /** The parsed body of a JSON request. */
  body: unknown;
  /** Absent until answered. */
  status?: number;
}

/** A piece of "METHOD /path?query" ("POST /api/apps/demo/me/notes/", "/modules/"), or a pattern for it. */
export type RequestMatcher = string | RegExp;

interface Failure {
  /** 0 cuts the connection. */
  status?: number;
  body?: object;
  /** Until lifted, unless given. */
  times?: number;
}

const matches = (matcher: RequestMatcher, { method, url }: LoggedRequest) =>
  typeof matcher === 'string' ? `${method} ${url}`.includes(matcher) : matcher.test(`${method} ${url}`);

/** The log of API requests, and the faults that a journey puts in their way. */
export class Traffic {
  /** Endpoints that were called and do not exist, and handlers that threw. Each fails the journey. */
  readonly defects: string[] = [];
  private readonly log: LoggedRequest[] = [];
  private readonly failures = new Set<Required<Failure> & { matcher: RequestMatcher }>();
  private readonly gates = new Set<{ matcher: RequestMatcher; wait: () => Promise<unknown> }>();

  requests(matcher: RequestMatcher = ''): LoggedRequest[] {
    return this.log.filter((request) => matches(matcher, request));
  }

  /** Fails matching requests; the result lifts the fault. */
  fail(matcher: RequestMatcher, { status = 500, body = {}, times = Infinity }: Failure = {}): () => void {
    const failure = { matcher, status, body, times };
    this.failures.add(failure);
    return () => this.failures.delete(failure);
  }

  /** Slows matching requests down; the result lifts the delay. */
  delay(matcher: RequestMatcher, milliseconds: number): () => void {
    const gate = { matcher, wait: () => new Promise((resolve) => setTimeout(resolve, milliseconds)) };
    this.gates.add(gate);
    return () => this.gates.delete(gate);
  }

  /** Keeps matching requests waiting until the result is called. */
  hold(matcher: RequestMatcher): () => void {
    const released = Promise.withResolvers<undefined>();
    const gate = { matcher, wait: () => released.promise };
    this.gates.add(gate);
    return () => {
      this.gates.delete(gate);
      released.resolve(undefined);
    };
  }

  /** Logs a request, lets it wait as arranged, and gives the failure that it is due, if any. */
  async admit(request: LoggedRequest): Promise<{ status: number; body: object } | undefined> {
    this.log.push(request);
    await Promise.all([...this.gates].filter((gate) => matches(gate.matcher, request)).map((gate) => gate.wait()));
    const failure = [...this.failures].find(({ matcher, times }) => times > 0 && matches(matcher, request));
    if (failure) failure.times--;
    return failure;
  }
}
