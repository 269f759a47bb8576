import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { shiftClock } from "@/kernel/format/wall-clock";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useCollection } from "@/workspace/useCollection";
import { shifts as shiftList, type RotaShift } from "../shifts";
import { useShowDays, workDayOf } from "../show-day/show-days";

/** An exhibition may be open for a season; its later days are there once they have shifts. */
const MOST_DAYS = 31;

function daysFrom(first: string, last: string): string[] {
  const days: string[] = [];
  for (let day = first; day && day <= last && days.length < MOST_DAYS; day = shiftClock(day, { days: 1 }))
    days.push(day);
  return days;
}

/**
 * The day that the rota shows, and how it is narrowed. At first that is today or the next day with shifts; the event's
 * own first day while there are none.
 */
export function useRotaDay() {
  const { startDate, endDate } = usePlannedEvent();
  // The doors of a night are staffed until it is over.
  const { today, days: showDays } = useShowDays();
  const shifts = useCollection(shiftList);
  const { filters, setFilters } = useListAddress({ filters: { day: "", team: "", show: "", shift: "" } }).controls;
  const dayOf = ({ startsAt }: Pick<RotaShift, "startsAt">) => workDayOf(showDays, startsAt);
  const staffed = [...new Set(shifts.rows.map(dayOf))].toSorted();
  const own = daysFrom((startDate ?? "").slice(0, 10), (endDate || startDate || "").slice(0, 10));
  const day = filters.day || staffed.find((each) => each >= today) || staffed.at(-1) || own[0] || today;
  return {
    shifts,
    day,
    dayOf,
    days: [...new Set([...staffed, ...own, day])].toSorted(),
    team: filters.team,
    isOpenOnly: filters.show === "open",
    setFilters,
  };
}
