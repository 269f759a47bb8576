import type { ReactNode } from "react";
import { formatLoadError } from "../values/format-error";
import { LoadedContext } from "./loaded";
import { LoadingPanel } from "./LoadingPanel";
import { RetryPanel } from "./RetryPanel";

/** The part of a query's result that decides what shows; what `useQuery` gives fits. */
export interface Loadable<Data> {
  data: Data | undefined;
  isError: boolean;
  error: unknown;
  isFetching: boolean;
  dataUpdatedAt?: number;
  refetch: () => unknown;
}

export interface LoadStateProps<Data> {
  of: Loadable<Data>;
  children: (data: Data) => ReactNode;
  /** Shown in place of the content when there is nothing in it. */
  empty?: ReactNode;
  isEmpty?: (data: Data) => boolean;
  /** Shown while the first data loads. */
  loading?: ReactNode;
  /** Says what couldn't be loaded. */
  failedTitle?: ReactNode;
}

/** For who tells of failures that no part of the page shows. */
export const shownFailures = new WeakSet<object>();

const isEmptyList = (data: unknown) => Array.isArray(data) && data.length === 0;

/** Shows a query's data, or that it is loading, failed or empty. */
export function LoadState<Data>({
  of: query,
  children,
  empty,
  isEmpty = isEmptyList,
  loading = <LoadingPanel rows={4} />,
  failedTitle,
}: LoadStateProps<Data>) {
  if (query.data !== undefined) {
    if (empty !== undefined && isEmpty(query.data)) return empty;
    return <LoadedContext value={{ query, loading }}>{children(query.data)}</LoadedContext>;
  }
  if (!query.isError) return loading;

  if (query.error instanceof Error) shownFailures.add(query.error);
  const message = formatLoadError(query.error);
  return <RetryPanel title={failedTitle} message={message} isRetrying={query.isFetching} onRetry={query.refetch} />;
}
