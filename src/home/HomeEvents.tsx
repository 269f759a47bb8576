/*
 * Builds the home page's two sections from two sources: the event list handed in as a prop and the
 * user's recently viewed events. Both pass through isShownOnHome for the signed-in user, so an
 * event hidden from one section is hidden from the other. One useEventActions call supplies the
 * offers for the cards of both grids, and its dialogs are rendered once beneath them.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { compareByStartDate } from "@/kernel/events/event-switcher";
import { isEventUpcoming } from "@/kernel/events/event-time";
import { useAppSelector } from "@/kernel/store/store";
import { EmptyState } from "@/kit/EmptyState";
import { LoadState } from "@/kit/LoadState";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useEventActions } from "./cards/useEventActions";
import { isShownOnHome } from "./home-grid";
import { HomeEventGrid, HomeSection } from "./HomeEventGrid";
import { CreateEventButton, IncompleteListNotice } from "./lists/ListParts";
import type { EventList } from "./lists/useEventList";
import { useRecentEvents } from "./recent/recent-events";

/** What is coming, and what the user had open last. */
export function HomeEvents({ list }: { list: EventList }) {
  const { t } = useTranslation("home");
  const user = useAppSelector((state) => state.auth.user);
  const { offerFor, dialogs } = useEventActions({ isHomepage: true });
  const { data: viewed } = useRecentEvents();
  const events = list.data;

  // filter returns a new array, so the in-place sort leaves the list's own data untouched. Events
  // without a start date go last: dated against undated gives 0 - 1 = -1, and only a tie of 0
  // falls through to compareByStartDate.
  const upcoming = useMemo(
    () =>
      events
        ?.filter((event) => isShownOnHome(event, user) && isEventUpcoming(event))
        .sort((a, b) => Number(!a.startDate) - Number(!b.startDate) || compareByStartDate(a, b)),
    [events, user],
  );
  // The list's copy of an event is the one that follows every change.
  const recent = (viewed ?? [])
    .map((seen) => ({ ...(events?.find(({ id }) => id === seen.id) ?? seen), lastSection: seen.lastSection }))
    .filter((event) => isShownOnHome(event, user));
  // Stays false while the events are still undefined, so the wording for a first event needs a
  // list that is known to be empty.
  const isNew = events?.length === 0;

  // While the list is still arriving with nothing upcoming in it, LoadState gets undefined instead
  // of an empty array, because later events may yet fill the section.
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-7">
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
          empty={
            <EmptyState
              iconName="events"
              title={t(isNew ? "upcomingEvents.firstTitle" : "upcomingEvents.noneTitle")}
              description={t("upcomingEvents.emptyHint")}
              actions={<CreateEventButton />}
              className="tw:rounded-card tw:border tw:border-dashed tw:border-line-strong tw:bg-surface tw:md:py-20"
            />
          }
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
