import { useEventNow } from "@/artists/useEventNow";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useCollection } from "@/workspace/useCollection";
import { shifts as shiftList } from "../shifts";

/** The day that the rota shows, and how it is narrowed. At first that is today, or the next day with shifts. */
export function useRotaDay() {
  const today = useEventNow().slice(0, 10);
  const shifts = useCollection(shiftList);
  const { filters, setFilters } = useListAddress({ filters: { day: "", team: "", show: "" } }).controls;
  const days = [...new Set(shifts.rows.map(({ startsAt }) => startsAt.slice(0, 10)))].filter(Boolean).toSorted();
  const day = filters.day || days.find((each) => each >= today) || days.at(-1) || today;
  return {
    shifts,
    day,
    days: days.includes(day) ? days : [...days, day].toSorted(),
    team: filters.team,
    isOpenOnly: filters.show === "open",
    setFilters,
  };
}
