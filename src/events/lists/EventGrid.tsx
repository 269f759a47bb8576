/*
 * Lays out event cards in pages and turns the pages. The caller passes events already filtered and
 * ordered, along with a filterKey that tells this grid when the selection has become a different
 * one. The page in view is worked out on each render from the chosen page, the page size and the
 * number of events. A skeleton with the same columns stands in while the list loads.
 */
import { useDeferredValue, useRef, useState } from "react";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { Skeleton } from "@/kit/status/Skeleton";
import { Pagination } from "@/kit/table/Pagination";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { EventCard } from "../cards/EventCard";
import type { OfferFor } from "../useEventActions";
import { POSTER_STAGGER_MS } from "../usePoster";

const PAGE_SIZES = [12, 24, 48, 60] as const;
/** These cards are shown before the others are drawn. */
const FIRST_ROW = 4;
const COLUMNS = "tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(100%,260px),1fr))] tw:gap-4";

interface EventGridProps {
  events: readonly EventListItem[];
  /** Stands for the filters: when it changes, the grid goes back to its first page. */
  filterKey: string;
  offerFor: OfferFor;
  areStatsVisible: boolean;
}

export function EventGrid({ events, filterKey, offerFor, areStatsVisible }: EventGridProps) {
  const top = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<number>(PAGE_SIZES[0]);
  // The page is kept together with the filters it was chosen under, so a page chosen under other
  // filters is recognised below and reset during the same render, before it can be painted.
  const [chosen, setChosen] = useState({ filterKey, page: 1 });
  if (chosen.filterKey !== filterKey) setChosen({ filterKey, page: 1 });
  const pageCount = Math.ceil(events.length / size);
  // The list can shrink under the same filters: with 12 a page, 30 events make 3 pages, and if 20
  // remain, somebody on page 3 is shown page 2. Without events this is 0, and the slice below is
  // empty.
  const page = Math.min(chosen.page, pageCount);
  // False on the first render and true in the deferred one that follows, so the first cards appear
  // before the rest of the page and the pagination are drawn.
  const isFilled = useDeferredValue(true, false);
  // Page 2 at size 12 takes places 12 to 23; until the grid is filled, only the first four of
  // those are drawn.
  const shown = events.slice((page - 1) * size, page * size).slice(0, isFilled ? size : FIRST_ROW);

  function turnTo(next: number) {
    setChosen({ filterKey, page: next });
    top.current?.scrollIntoView({ block: "start" });
  }

  return (
    <div ref={top} className="tw:flex tw:scroll-mt-60 tw:flex-col tw:gap-4">
      <ul key={page} className={`${COLUMNS} tw:transition-opacity tw:duration-200 tw:starting:opacity-0`}>
        {shown.map((event, place) => (
          <li key={event.id}>
            <ErrorBoundary resetKey={event}>
              <EventCard
                event={event}
                offer={offerFor(event)}
                areStatsVisible={areStatsVisible}
                lazyLoadDelay={place * POSTER_STAGGER_MS}
              />
            </ErrorBoundary>
          </li>
        ))}
      </ul>
      {isFilled && pageCount > 1 && (
        <Pagination
          current={page}
          total={pageCount}
          onChange={turnTo}
          pageSize={size}
          pageSizeOptions={PAGE_SIZES}
          onPageSizeChange={(next) => {
            // The old page number would point at other events under the new size, so the grid goes
            // back to page 1.
            setSize(Number(next));
            turnTo(1);
          }}
        />
      )}
    </div>
  );
}

export function EventGridSkeleton({ label }: { label: string }) {
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <output className="tw:text-ink-soft">{label}</output>
      <div className={COLUMNS}>
        {[0, 1, 2, 3].map((place) => (
          <Skeleton key={place} className="tw:h-96 tw:w-full tw:rounded-card" />
        ))}
      </div>
    </div>
  );
}
