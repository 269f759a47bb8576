/*
 * Shows a brand's events, holds and offers by month or week. CalendarPanel loads the spaces first
 * and shows an empty state where there are none. SpacesCalendar then asks for the calendar of the
 * current period and hands the answer to viewOf, which picks a day list, a week grid or a month.
 * The chosen space narrows what they show, and they share the item drawing of rendered and the
 * buttons of placeButton, which open the hold form.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { dayText, isSameMonth } from "@/kit/calendar/calendar";
import { MonthView } from "@/kit/calendar/CalendarViews";
import { EntryCalendar, useCalendarPeriod } from "@/kit/calendar/EntryCalendar";
import { Icon } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { eventOperationsWalkthrough } from "@/kit/walkthrough/definitions/venue-operations";
import { HoldFormDialog } from "../holds/HoldFormDialog";
import type { VenueCalendar, VenueSpace } from "../work/records";
import { SpaceDialog } from "../spaces/SpaceDialog";
import { spacesQuery } from "../spaces/spaces";
import { useVenueWork } from "../work/venue-work";
import { VenueSpacePicker } from "../spaces/VenueSpacePicker";
import { CalendarDayList } from "./CalendarDayList";
import { calendarItemsOfDay, calendarQuery, eventsWithoutSpace, type CalendarItem } from "./calendar-items";
import { CalendarItemButton } from "./CalendarItemButton";
import { WeekGrid } from "./WeekGrid";

/** More than these don't fit in a month's day. */
const MOST_IN_A_DAY = 3;

export function CalendarPanel() {
  const { t } = useTranslation("venueOps");
  const { brandId, canEdit } = useVenueWork();
  const spaces = useQuery(spacesQuery(brandId));
  const [isAdding, setAdding] = useState(false);
  // Falsy for somebody who can't edit, so the empty state then stands without a button.
  const addButton = canEdit && (
    <Button startIcon={<Icon name="plus" />} onClick={() => setAdding(true)}>
      {t("spaces.add")}
    </Button>
  );
  return (
    <div
      data-walkthrough={eventOperationsWalkthrough.anchors.calendar}
      className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4"
    >
      <LoadState
        of={spaces}
        failedTitle={t("errors.load")}
        empty={
          <EmptyState
            iconName="calendar-2"
            title={t("calendar.noSpaces.title")}
            description={t("calendar.noSpaces.body")}
            actions={addButton}
          />
        }
      >
        {(rows) => <SpacesCalendar spaces={rows} />}
      </LoadState>
      {isAdding && <SpaceDialog onClose={() => setAdding(false)} />}
    </div>
  );
}

function SpacesCalendar({ spaces }: { spaces: VenueSpace[] }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "calendar" });
  const format = useFormat();
  const { brandId, canEdit } = useVenueWork();
  const { open: openHold } = useOpenRecord("hold");
  // Its first and last day go into the query below, so turning the page or changing the view asks
  // for another period.
  const period = useCalendarPeriod("month");
  const [chosenId, setChosenId] = useState("");
  // The day and space that the hold form opens with. While it is undefined, the form is closed.
  const [placed, setPlaced] = useState<{ day: string; spaceId?: string }>();
  const isPhone = useWindowWidth((width) => width < 768);
  const calendar = useQuery({
    ...calendarQuery(brandId, period.from, period.to),
    // The buttons that turn the page stay where they are.
    placeholderData: keepPreviousData,
  });
  // No choice becomes undefined, which the views and calendarItemsOfDay read as all spaces.
  const spaceId = chosenId || undefined;
  const days = period.days.map(dayText);

  // The week grid passes the space of its row, which goes before the chosen one and is named in
  // the label, so that the buttons of one day can be told apart. The day list passes the day
  // alone, and the form then gets the chosen space, or none. Whoever can't edit gets no button.
  function placeButton(day: string, space?: VenueSpace) {
    const date = format.shortDay(day);
    return (
      canEdit && (
        <Button
          variant="ghost"
          size="fit-compact"
          aria-label={t("holdThisDate", { date: space ? `${date}, ${space.name}` : date })}
          title={t("holdThisDate", { date })}
          startIcon={<Icon name="plus" size={14} />}
          onClick={() => setPlaced({ day, spaceId: space?.id ?? spaceId })}
        />
      )
    );
  }

  // Takes its arguments in two steps, so that a view settles once whether items name their space
  // and then passes the result to map or as renderItem.
  const rendered = (namesSpace: boolean) => (item: CalendarItem) => {
    const record = item.kind === "hold" ? item.hold : item.kind === "offer" ? item.offer : item.event;
    // A record without a spaceId, or one whose space isn't among those loaded, gets no colour
    // here, and lookOf falls back to its own.
    const colour = "spaceId" in record ? spaces.find(({ id }) => id === record.spaceId)?.colour : undefined;
    const look = { namesSpace, colour, brandId, onOpenHold: openHold };
    // Ids may repeat between kinds, as with hold 1 and offer 1 on the same day, so the kind is
    // part of the key.
    return <CalendarItemButton key={item.kind + record.id} item={item} {...look} />;
  };

  function dayContent(shown: VenueCalendar, day: string) {
    const items = calendarItemsOfDay(shown, day, spaceId);
    // With five items on a day, three are shown, this is 2, and the last two go into the block for
    // print. With three or fewer it is zero or less, and neither the button nor that block is
    // drawn.
    const more = items.length - MOST_IN_A_DAY;
    return (
      <>
        {items.slice(0, MOST_IN_A_DAY).map(rendered(!spaceId))}
        {more > 0 && (
          <>
            <Button
              variant="ghost"
              size="xxs"
              fitContent
              className="tw:text-accent tw:print:hidden"
              onClick={() => period.show({ view: "week", day: Date.parse(day) })}
            >
              {t("more", { count: more })}
            </Button>
            {/* Paper has room for all, and can't be pressed. */}
            <div className="tw:hidden tw:print:contents">{items.slice(MOST_IN_A_DAY).map(rendered(!spaceId))}</div>
          </>
        )}
      </>
    );
  }

  function viewOf(shown: VenueCalendar) {
    const grid = { calendar: shown, spaceId, days };
    // The width is tested first, so a phone gets the list for a month and a week alike. In a month
    // the days of the neighbouring months are left out.
    if (isPhone) {
      // A list needs no whole weeks.
      const own = period.days.filter((day) => period.view === "week" || isSameMonth(day, period.day)).map(dayText);
      return <CalendarDayList {...grid} days={own} renderItem={rendered(!spaceId)} placeButton={placeButton} />;
    }
    // The row names the space here, so the items don't repeat it.
    if (period.view === "week")
      return (
        <WeekGrid
          {...grid}
          today={dayText(period.today)}
          spaces={spaces}
          renderItem={rendered(false)}
          placeButton={placeButton}
        />
      );
    // The entries stay empty because dayContent draws what is on in each day.
    return (
      <MonthView
        days={period.days}
        today={period.today}
        month={period.day}
        entries={[]}
        look={{}}
        dayAction={placeButton}
        dayContent={(day) => dayContent(shown, day)}
      />
    );
  }

  // Counts with the same space and limit as dayContent, so the notice and the buttons for more
  // appear together. Change the two as one. The list and the week show all items, so nothing is
  // cut there.
  const isCut = (shown: VenueCalendar) =>
    !isPhone &&
    period.view === "month" &&
    days.some((day) => calendarItemsOfDay(shown, day, spaceId).length > MOST_IN_A_DAY);

  // Counted only while a space is chosen, because the views then leave events out, and those that
  // no space is known for would go unseen.
  const spaceless =
    calendar.data && spaceId ? eventsWithoutSpace(calendar.data, { spaceId, name: "", eventId: null }).length : 0;

  return (
    <>
      <SectionHeader
        title={t("title")}
        actions={
          <div className="tw:w-56">
            <VenueSpacePicker allowAll ariaLabel={t("filterSpace")} value={chosenId} onChange={setChosenId} />
          </div>
        }
      />
      {calendar.data && isCut(calendar.data) && <Callout className="tw:print:hidden">{t("truncated")}</Callout>}
      {spaceless > 0 && <Callout>{t("withoutSpace", { count: spaceless })}</Callout>}
      <EntryCalendar
        views={["month", "week"]}
        period={period}
        turnLabels={{ previous: t("previous"), next: t("next") }}
        title={period.view === "week" ? t("weekOf", { date: format.venueDay(days[0]) }) : undefined}
      >
        <LoadState of={calendar} isEmpty={() => false}>
          {viewOf}
        </LoadState>
      </EntryCalendar>
      {placed && <HoldFormDialog {...placed} onClose={() => setPlaced(undefined)} />}
    </>
  );
}
