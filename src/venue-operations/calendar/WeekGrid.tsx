/*
 * Draws a table with days across and spaces down, and what is on in each cell. calendarItemsOfDay
 * fills the row of a space by its id. While no space is chosen, a first row takes the events and
 * whatever belongs to no listed space. The caller decides how items and buttons look.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import type { VenueCalendar, VenueSpace } from "../work/records";
import { calendarItemsOfDay, type CalendarItem } from "./calendar-items";

interface WeekGridProps {
  days: readonly string[];
  /**
   * Written in the same form as the days, since the two are compared as strings.
   */
  today: string;
  calendar: VenueCalendar;
  spaces: readonly VenueSpace[];
  /** The space to which the calendar is narrowed. */
  spaceId?: string;
  renderItem: (item: CalendarItem) => ReactNode;
  /**
   * Called in the rows of spaces only, as the first row has no space to offer.
   */
  placeButton: (day: string, space: VenueSpace) => ReactNode;
}

const CELL = "tw:border-t tw:border-l tw:border-line tw:p-1 tw:align-top";
const STACK = "tw:flex tw:flex-col tw:items-start tw:gap-1";
const ROW_HEAD =
  "tw:border-t tw:border-line tw:p-2 tw:text-left tw:align-top tw:text-sm tw:font-medium tw:wrap-anywhere";

/** A row for each space, with all that is on there. What has no space stands with the events, in the first. */
export function WeekGrid({ days, today, calendar, spaces, spaceId, renderItem, placeButton }: WeekGridProps) {
  const { t } = useTranslation("venueOps");
  const format = useFormat();
  // Choosing a space also hides the first row, so an id that isn't among the spaces leaves the
  // table without any rows.
  const shown = spaceId ? spaces.filter(({ id }) => id === spaceId) : spaces;
  // Taken from all spaces and not from those shown. The type allows null, so that an item without
  // a space can be looked up as it is.
  const known = new Set<string | null>(spaces.map(({ id }) => id));
  // The other rows match by id, so a hold or offer whose space is null or not in the list would
  // appear in none of them. With spaces 1 and 2, a hold in space 3 goes to the first row, while
  // one in space 2 stays in its own and isn't drawn twice. Events are tested first, which leaves
  // only holds and offers for the lookup.
  const isElsewhere = (item: CalendarItem) =>
    item.kind === "event" || !known.has(item.kind === "hold" ? item.hold.spaceId : item.offer.spaceId);

  return (
    <div className="tw:overflow-x-auto">
      <table className="tw:w-full tw:min-w-[880px] tw:table-fixed tw:border-collapse">
        <thead>
          <tr className="tw:bg-canvas tw:text-xs">
            <th scope="col" className="tw:w-32">
              <span className="tw:sr-only">{t("shared.space")}</span>
            </th>
            {days.map((day) => (
              <th
                key={day}
                scope="col"
                aria-current={day === today ? "date" : undefined}
                className={cn(
                  "tw:border-l tw:border-line tw:py-2 tw:font-normal tw:text-ink-soft",
                  day === today && "tw:font-semibold tw:text-accent",
                )}
              >
                {format.venueDay(day, { weekday: "short", day: "numeric" })}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {!spaceId && (
            <tr>
              <th scope="row" className={ROW_HEAD}>
                {t("calendar.eventsRow")}
              </th>
              {days.map((day) => (
                <td key={day} className={CELL}>
                  <div className={STACK}>{calendarItemsOfDay(calendar, day).filter(isElsewhere).map(renderItem)}</div>
                </td>
              ))}
            </tr>
          )}
          {shown.map((space) => (
            <tr key={space.id}>
              <th scope="row" className={ROW_HEAD}>
                {space.name}
              </th>
              {days.map((day) => (
                <td key={day} className={CELL}>
                  <div className={STACK}>
                    {calendarItemsOfDay(calendar, day, space.id).map(renderItem)}
                    {placeButton(day, space)}
                  </div>
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
