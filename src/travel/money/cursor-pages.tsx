/*
 * Steps through a list whose server gives out a cursor for the following page. The cursors visited
 * so far form a stack, and the last of them selects the page that is fetched and shown. Next
 * pushes the page's nextCursor and Previous pops one, so going back needs no cursor from the
 * server.
 */
import { keepPreviousData, useQuery, type QueryKey } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { Button } from "@/kit/actions/Button";
import { LoadState } from "@/kit/status/LoadState";

interface CursorPage {
  nextCursor: string | null;
}

interface CursorPagesProps<Page extends CursorPage> {
  queryKey: QueryKey;
  fetchPage: (cursor: string | undefined, signal: AbortSignal) => Promise<Page>;
  failureText: (failure: unknown) => string;
  labels: { previous: string; next: string };
  isEmpty: (page: Page) => boolean;
  empty: ReactNode;
  children: (page: Page) => ReactNode;
}

/** A list whose every page is asked for with the cursor of the one before. A failed page isn't tried again by itself. */
export function CursorPages<Page extends CursorPage>(props: CursorPagesProps<Page>) {
  const { queryKey, fetchPage, failureText, labels, isEmpty, empty, children } = props;
  // The first page has the cursor undefined, so the stack starts with one entry, and Previous is
  // disabled at that length to keep it there. From [undefined, "a", "b"], Previous leaves
  // [undefined, "a"].
  const [visited, setVisited] = useState<(string | undefined)[]>([undefined]);
  const cursor = visited.at(-1);
  // Each cursor has its own cache entry. While a new page loads, the previous one stays visible
  // together with its old nextCursor; the buttons are disabled during a fetch so that this cursor
  // isn't pushed twice.
  const query = useQuery({
    queryKey: [...queryKey, { cursor }],
    queryFn: ({ signal }) => fetchPage(cursor, signal),
    placeholderData: keepPreviousData,
    retry: false,
  });
  const next = query.data?.nextCursor;
  // Only an empty first page shows the empty state. An empty later page still renders its buttons,
  // so one can go back.
  return (
    <LoadState
      of={query}
      failedTitle={query.error ? failureText(query.error) : undefined}
      isEmpty={(page) => isEmpty(page) && visited.length === 1}
      empty={empty}
    >
      {(page) => (
        <>
          {children(page)}
          {(next || visited.length > 1) && (
            <div className="tw:mt-3 tw:flex tw:justify-end tw:gap-2">
              <Button
                size="sm"
                variant="tertiary"
                disabled={query.isFetching || visited.length < 2}
                onClick={() => setVisited(visited.slice(0, -1))}
              >
                {labels.previous}
              </Button>
              <Button
                size="sm"
                variant="tertiary"
                disabled={query.isFetching || !next}
                onClick={() => next && setVisited([...visited, next])}
              >
                {labels.next}
              </Button>
            </div>
          )}
        </>
      )}
    </LoadState>
  );
}
