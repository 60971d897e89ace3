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
  /** The server does what was asked, and only its answer is lost. */
  afterProcessing?: boolean;
}

interface Gate {
  matcher: RequestMatcher;
  afterProcessing: boolean;
  wait: () => Promise<unknown>;
}

const matches = (matcher: RequestMatcher, { method, url }: LoggedRequest) =>
  typeof matcher === 'string' ? `${method} ${url}`.includes(matcher) : matcher.test(`${method} ${url}`);

/** The log of the requests to the API and of the uploads, and the faults that a journey puts in their way. */
export class Traffic {
  /** Endpoints that were called and do not exist, and handlers that threw. Each fails the journey. */
  readonly defects: string[] = [];
  private readonly log: LoggedRequest[] = [];
  private readonly failures = new Set<Required<Failure> & { matcher: RequestMatcher }>();
  private readonly gates = new Set<Gate>();

  requests(matcher: RequestMatcher = ''): LoggedRequest[] {
    return this.log.filter((request) => matches(matcher, request));
  }

  /** Fails matching requests; the result lifts the fault. */
  fail(
    matcher: RequestMatcher,
    { status = 500, body = {}, times = Infinity, afterProcessing = false }: Failure = {},
  ): () => void {
    const failure = { matcher, status, body, times, afterProcessing };
    this.failures.add(failure);
    return () => this.failures.delete(failure);
  }

  /** Slows matching requests down; the result lifts the delay. */
  delay(matcher: RequestMatcher, milliseconds: number): () => void {
    const wait = () => new Promise((resolve) => setTimeout(resolve, milliseconds));
    const gate = { matcher, afterProcessing: false, wait };
    this.gates.add(gate);
    return () => this.gates.delete(gate);
  }

  /**
   * Keeps matching requests waiting until the result is called. With `afterProcessing`, the server does at once what was asked,
   * and only its answer waits.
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

  /** Logs a request, lets it wait as arranged, and gives the failure that it is due, if any. */
  interceptRequest(request: LoggedRequest): Promise<{ status: number; body: object } | undefined> {
    this.log.push(request);
    return this.pass(request, false);
  }

  /** The same for the answer to a request that has been carried out. */
  interceptResponse(request: LoggedRequest): Promise<{ status: number; body: object } | undefined> {
    return this.pass(request, true);
  }

  private async pass(request: LoggedRequest, afterProcessing: boolean) {
    const concerns = (fault: { matcher: RequestMatcher; afterProcessing: boolean }) =>
      fault.afterProcessing === afterProcessing && matches(fault.matcher, request);
    await Promise.all([...this.gates].filter(concerns).map((gate) => gate.wait()));
    const failure = [...this.failures].find((fault) => fault.times > 0 && concerns(fault));
    if (failure) failure.times--;
    return failure;
  }
}
