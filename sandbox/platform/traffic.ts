export interface LoggedRequest {
  method: string;
  /** Path and query. */
  url: string;
  headers: Record<string, string>;
  /** The parsed body of a JSON request. */
  body: unknown;
  /** Absent until the response is sent. */
  status?: number;
}

/**
 * Matches requests by a part of "METHOD /path?query", such as "POST /api/apps/demo/me/notes/", or by a regular
 * expression.
 */
export type RequestMatcher = string | RegExp;

interface Failure {
  /** 0 cuts the connection. */
  status?: number;
  body?: object;
  /** How many requests fail. By default, all until the fault ends. */
  times?: number;
  /** Set to fail only the response, after the server has processed the request. */
  afterProcessing?: boolean;
}

interface Gate {
  matcher: RequestMatcher;
  afterProcessing: boolean;
  wait: () => Promise<unknown>;
}

const matches = (matcher: RequestMatcher, { method, url }: LoggedRequest) =>
  typeof matcher === 'string' ? `${method} ${url}`.includes(matcher) : matcher.test(`${method} ${url}`);

/** Logs requests, and applies the faults that a test sets up for them. */
export class Traffic {
  /** Calls to endpoints that don't exist, and errors that handlers threw. Any such defect makes the test fail. */
  readonly defects: string[] = [];
  private readonly log: LoggedRequest[] = [];
  private readonly failures = new Set<Required<Failure> & { matcher: RequestMatcher }>();
  private readonly gates = new Set<Gate>();

  requests(matcher: RequestMatcher = ''): LoggedRequest[] {
    return this.log.filter((request) => matches(matcher, request));
  }

  /** Fails matching requests. Call the returned function to end the fault. */
  fail(
    matcher: RequestMatcher,
    { status = 500, body = {}, times = Infinity, afterProcessing = false }: Failure = {},
  ): () => void {
    const failure = { matcher, status, body, times, afterProcessing };
    this.failures.add(failure);
    return () => this.failures.delete(failure);
  }

  /** Delays matching requests. Call the returned function to end the fault. */
  delay(matcher: RequestMatcher, milliseconds: number): () => void {
    const wait = () => new Promise((resolve) => setTimeout(resolve, milliseconds));
    const gate = { matcher, afterProcessing: false, wait };
    this.gates.add(gate);
    return () => this.gates.delete(gate);
  }

  /**
   * Holds matching requests until the returned function is called. With `afterProcessing`, the server processes them
   * immediately, and only the responses are held.
   */
  hold(matcher: RequestMatcher, { afterProcessing = false } = {}): () => void {
    const released = Promise.withResolvers<undefined>();
    const gate = { matcher, afterProcessing, wait: () => released.promise };
    this.gates.add(gate);
    return () => {
      this.gates.delete(gate);
      released.resolve(undefined);
    };
  }

  /** Logs a request, applies its delays, and returns the failure to respond with, if any. */
  interceptRequest(request: LoggedRequest): Promise<{ status: number; body: object } | undefined> {
    this.log.push(request);
    return this.applyFaults(request, false);
  }

  /** Applies the faults that are set to `afterProcessing`. Call it after the server has processed the request. */
  interceptResponse(request: LoggedRequest): Promise<{ status: number; body: object } | undefined> {
    return this.applyFaults(request, true);
  }

  private async applyFaults(request: LoggedRequest, afterProcessing: boolean) {
    const applies = (fault: { matcher: RequestMatcher; afterProcessing: boolean }) =>
      fault.afterProcessing === afterProcessing && matches(fault.matcher, request);
    await Promise.all([...this.gates].filter(applies).map((gate) => gate.wait()));
    const failure = [...this.failures].find((fault) => fault.times > 0 && applies(fault));
    if (failure) failure.times--;
    return failure;
  }
}
