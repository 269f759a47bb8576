import { useMemo } from "react";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { compareNames } from "@/kit/values/compare-names";
import { useSchedule } from "../schedule/useSchedule";

/** An act for which something can be hired, with where and when it plays. */
export interface HireActOption {
  id: string;
  name: string;
  type?: string;
  stageId: string | null;
  days: string[];
}

/** For whom, where and when things can be hired. */
export function useHireActs() {
  const { startDate } = usePlannedEvent();
  const { artists, days, stages } = useSchedule();
  return useMemo(() => {
    const acts = artists.map(({ id, name, performanceType }): HireActOption => {
      const playsIn = days.flatMap(({ date, slots }) =>
        slots
          .filter(({ participants }) => participants.some(({ artistId }) => artistId === id))
          .map(({ stageId }) => ({ date, stageId })),
      );
      return {
        id,
        name,
        type: performanceType,
        stageId: playsIn[0]?.stageId ?? null,
        days: [...new Set(playsIn.map(({ date }) => date))],
      };
    });
    // The schedule may still have the old day of a postponed event.
    const show = startDate ? [startDate.slice(0, 10)] : [];
    return {
      acts: acts.toSorted((one, other) => compareNames(one.name, other.name)),
      stages,
      days: [...new Set([...days.map(({ date }) => date), ...show])],
    };
  }, [artists, days, stages, startDate]);
}
