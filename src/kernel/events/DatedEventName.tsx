import { useTranslation } from "react-i18next";
import { useFormat } from "../format/useFormat";
import type { Event } from "./event";
import { isEventCancelled } from "./event-time";

type Dated = Pick<Event, "displayName" | "startDate" | "endDate" | "flagTimeSlotsEnabled"> &
  Parameters<typeof isEventCancelled>[0];

/** Which event a question is about, where several can have one name. A run of performances isn't taken for its first. */
export function DatedEventName({ event }: { event: Dated }) {
  const { displayName, startDate, endDate, flagTimeSlotsEnabled: isRun } = event;
  const { t } = useTranslation();
  const format = useFormat();
  const time = isRun && endDate ? format.dayRange(startDate, endDate) : format.venueTime(startDate, { fallback: "" });
  const parts = [displayName, time, isEventCancelled(event) && t("cancelled")];
  return <p className="tw:font-medium tw:text-ink">{parts.filter(Boolean).join(" · ")}</p>;
}
