import { useFormat } from "../format/useFormat";
import type { Event } from "./event";

/** Which event a question is about, where several can have one name. */
export function DatedEventName({ event }: { event: Pick<Event, "displayName" | "startDate"> }) {
  const day = useFormat().venueDay(event.startDate, { fallback: "" });
  return <p className="tw:font-medium tw:text-ink">{[event.displayName, day].filter(Boolean).join(" · ")}</p>;
}
