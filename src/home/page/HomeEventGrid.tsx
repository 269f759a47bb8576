/*
 * Lays out event cards in as many columns as the measured width allows, and gives the home
 * sections their heading and link. The width goes through `calculateEventsPerRow`, whose result
 * sets both the columns and the number of cards. Placeholders use the same numbers, so the grid
 * keeps its shape when the events arrive.
 */
import type { ReactNode } from "react";
import { Link } from "react-router";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { Icon } from "@/kit/icons/Icon";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { Skeleton } from "@/kit/status/Skeleton";
import { useElementWidth } from "@/kit/browser/useElementWidth";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { HomeEventCard } from "@/events/HomeEventCard";
import type { OfferFor } from "@/events/useEventActions";
import { POSTER_STAGGER_MS } from "@/events/usePoster";
import { calculateEventsPerRow, type GridSizing } from "./home-grid";

/**
 * The gap is used both for the calculation and for the style, so the two agree.
 */
const SIZING: GridSizing = {
  minCardWidth: 330,
  gridGap: 12,
  maxEventsPerRow: 4,
  singleColumnVisibleLimit: 4,
  twoColumnVisibleLimit: 6,
};

interface HomeEventGridProps {
  /** Missing while they load. */
  events?: readonly EventListItem[];
  /**
   * Called for each visible event; the result becomes the `offer` of its card.
   */
  offerFor: OfferFor;
  showSingleRowOnly?: boolean;
}

/** As many of the events as suit the room that it has. */
export function HomeEventGrid({ events, offerFor, showSingleRowOnly }: HomeEventGridProps) {
  // `measure` is the ref of the list itself, so its own width counts, not the window's.
  const [measure, width] = useElementWidth();
  // Events beyond `visible` are cut off: with 10 events and `visible` at 6, the last four are not
  // rendered. Posters start one after another, the first without delay.
  const { columns, visible } = calculateEventsPerRow(width, { ...SIZING, showSingleRowOnly });
  return (
    <ul
      ref={measure}
      aria-busy={!events}
      className="tw:grid"
      style={{ gap: SIZING.gridGap, gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
    >
      {events?.slice(0, visible).map((event, place) => (
        <li key={event.id}>
          <ErrorBoundary resetKey={event}>
            <HomeEventCard event={event} offer={offerFor(event)} lazyLoadDelay={place * POSTER_STAGGER_MS} />
          </ErrorBoundary>
        </li>
      )) ??
        Array.from({ length: visible }, (_, place) => (
          <li key={place} aria-hidden>
            <Skeleton className="tw:h-28 tw:w-full tw:rounded-card" />
          </li>
        ))}
    </ul>
  );
}

interface HomeSectionProps {
  title: string;
  /**
   * The text of the link to all events, or false for no link.
   */
  viewAll: string | false;
  children: ReactNode;
  "data-walkthrough"?: string;
}

/**
 * `rest` carries the walkthrough anchor to the section. A section that is the only child of its
 * parent grows to fill it.
 */
export function HomeSection({ title, viewAll, children, ...rest }: HomeSectionProps) {
  return (
    <section {...rest} aria-label={title} className="tw:flex tw:flex-col tw:gap-3 tw:only:grow">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-3 tw:gap-y-1">
        <SectionTitle title={title} />
        {viewAll && (
          <Link
            to="/events"
            className="tw:touch-area tw:flex tw:shrink-0 tw:items-center tw:gap-0.5 tw:text-sm tw:font-medium tw:text-accent tw:hover:underline"
          >
            {viewAll}
            <Icon name="chevron-right" size={14} />
          </Link>
        )}
      </div>
      {children}
    </section>
  );
}
