import { useFormat } from "../format/useFormat";
import type { Event } from "./event";

type Dated = Pick<Event, "displayName" | "startDate" | "endDate" | "flagTimeSlotsEnabled">;

/** Which event a question is about, where several can have one name. A run of performances isn't taken for its first. */
export function DatedEventName({ event }: { event: Dated }) {
  const { displayName, startDate, endDate, flagTimeSlotsEnabled: isRun } = event;
  const format = useFormat();
  const time = isRun && endDate ? format.dayRange(startDate, endDate) : format.venueTime(startDate, { fallback: "" });
  return <p className="tw:font-medium tw:text-ink">{[displayName, time].filter(Boolean).join(" · ")}</p>;
}
