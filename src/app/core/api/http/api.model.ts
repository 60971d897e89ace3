/** One page of a list with offset and limit pagination. */
export interface TablePage<Row> extends CursorPage<Row> {
  /** The number of matching rows on all pages. */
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
