/*
 * Builds the two event sections of the home page from the event list and the recently viewed
 * events. Both pass the `isShownOnHome` filter and draw the same grid, whose cards get their
 * offers from one `useEventActions`. The upcoming section has loading, failed and empty states,
 * while the recent one simply stays away when it has nothing.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { compareByStartDate } from "@/kernel/events/event-switcher";
import { isEventUpcoming } from "@/kernel/events/event-time";
import { useAppSelector } from "@/kernel/store/store";
import { EmptyState } from "@/kit/status/EmptyState";
import { EventPosterImage } from "@/kit/event-card/EventPosterImage";
import { LoadState } from "@/kit/status/LoadState";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useEventActions } from "@/events/useEventActions";
import { isShownOnHome } from "./home-grid";
import { HomeEventGrid, HomeSection } from "./HomeEventGrid";
import { isPinned } from "@/events/event-list";
import { CreateEventButton, IncompleteListNotice } from "@/events/ListParts";
import type { EventList } from "@/events/useEventList";
import { useRecentEvents } from "@/events/recent-events";

/** What is coming, pinned events first, and what the user had open last. */
export function HomeEvents({ list }: { list: EventList }) {
  const { t } = useTranslation("home");
  const user = useAppSelector((state) => state.auth.user);
  // `dialogs` is rendered once, after the sections, and serves the cards of both.
  const { offerFor, dialogs } = useEventActions({ isHomepage: true });
  // Undefined until loaded, which counts as no recent events. A viewed event that the list lacks
  // is shown from its own copy, and `lastSection` comes from the viewed record either way.
  const { data: viewed } = useRecentEvents();
  const events = list.data;

  // Sorts pinned before unpinned, then dated before undated, then by start date. For a pinned `a`
  // and an unpinned `b` the first difference is 0 - 1 = -1, so `a` comes first and the dates
  // aren't compared. `filter` makes a new array, so sorting leaves the list's own data alone.
  const upcoming = useMemo(
    () =>
      events
        ?.filter((event) => isShownOnHome(event, user) && isEventUpcoming(event))
        .sort(
          (a, b) =>
            Number(isPinned(b)) - Number(isPinned(a)) ||
            Number(!a.startDate) - Number(!b.startDate) ||
            compareByStartDate(a, b),
        ),
    [events, user],
  );
  // The list's copy of an event is the one that follows every change.
  const recent = (viewed ?? [])
    .map((seen) => ({ ...(events?.find(({ id }) => id === seen.id) ?? seen), lastSection: seen.lastSection }))
    .filter((event) => isShownOnHome(event, user));
  // False while the events are still undefined, so a loading list doesn't pass for that of a new
  // user.
  const isNew = events?.length === 0;

  // While the list is still arriving and nothing upcoming is in it yet, the data is held back as
  // undefined, so that the empty state doesn't appear too early.
  return (
    <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-7">
      <HomeSection
        title={t("upcomingEvents.title")}
        viewAll={!isNew && t("upcomingEvents.viewAll")}
        data-walkthrough={dashboardHomeWalkthrough.anchors.eventsList}
      >
        <IncompleteListNotice list={list} />
        <LoadState
          of={{ ...list, data: list.isArriving && !upcoming?.length ? undefined : upcoming }}
          loading={<HomeEventGrid offerFor={offerFor} />}
          failedTitle={t("events:list.loadFailed")}
          empty={<NothingUpcoming isNew={isNew} />}
        >
          {(rows) => <HomeEventGrid events={rows} offerFor={offerFor} />}
        </LoadState>
      </HomeSection>
      {recent.length > 0 && (
        <HomeSection title={t("recentEvents.title")} viewAll={t("recentEvents.viewAll")}>
          <HomeEventGrid showSingleRowOnly events={recent} offerFor={offerFor} />
        </HomeSection>
      )}
      {dialogs}
    </div>
  );
}

/**
 * The outer two are turned and pushed towards the middle one, which lies on top. The tint doubles
 * as the React key, so each must differ.
 */
const BLANK_POSTERS = [
  { tint: "var(--tw-color-chart-2)", place: "tw:translate-x-5 tw:translate-y-2 tw:-rotate-10" },
  { tint: "var(--tw-color-chart-1)", place: "tw:z-1" },
  { tint: "var(--tw-color-chart-3)", place: "tw:-translate-x-5 tw:translate-y-2 tw:rotate-10" },
];

/**
 * Tells a user without any events from one whose events merely include none that are upcoming;
 * only the title differs.
 */
function NothingUpcoming({ isNew }: { isNew: boolean }) {
  const { t } = useTranslation("home", { keyPrefix: "upcomingEvents" });
  return (
    <div className="tw:flex tw:grow tw:flex-col tw:items-center tw:justify-center tw:rounded-card tw:border tw:border-line tw:bg-surface tw:pt-10">
      <div aria-hidden className="tw:isolate tw:flex">
        {BLANK_POSTERS.map(({ tint, place }) => (
          <div
            key={tint}
            className={`tw:h-32 tw:w-24 tw:rounded-card tw:bg-surface tw:p-1.5 tw:shadow-floating ${place}`}
          >
            <EventPosterImage tint={tint} className="tw:rounded-control" />
          </div>
        ))}
      </div>
      <EmptyState
        title={t(isNew ? "firstTitle" : "noneTitle")}
        description={t("emptyHint")}
        actions={<CreateEventButton variant="tertiary" />}
      />
    </div>
  );
}
