import { useFormat } from "../format/useFormat";
import type { Event } from "./event";

/** Which event a question is about, where several can have one name. */
export function DatedEventName({ event }: { event: Pick<Event, "displayName" | "startDate"> }) {
  const start = useFormat().venueTime(event.startDate, { fallback: "" });
  return <p className="tw:font-medium tw:text-ink">{[event.displayName, start].filter(Boolean).join(" · ")}</p>;
}
