/** One page of a list asked for by offset and limit. */
export interface TablePage<Row> extends CursorPage<Row> {
  /** Rows that match the query, over all pages. */
  count: number;
}

/** One page of a list; `next` and `previous` are absolute URLs. */
export interface CursorPage<Row> {
  next: string | null;
  previous: string | null;
  results: Row[];
}

export interface ApiErrorBody {
  non_field_errors?: string[] | string;
  detail?: string;
}
