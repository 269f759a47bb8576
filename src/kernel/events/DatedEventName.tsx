import { useTranslation } from "react-i18next";
import { useFormat } from "../format/useFormat";
import type { Event } from "./event";
import { isDayUnknown, isEventCancelled } from "./event-time";

type Dated = Pick<Event, "displayName" | "startDate" | "endDate" | "flagTimeSlotsEnabled"> &
  Parameters<typeof isEventCancelled>[0] &
  Parameters<typeof isDayUnknown>[0];

/** Which event a question is about, where several can have one name. A run of performances isn't taken for its first. */
export function DatedEventName({ event }: { event: Dated }) {
  const { displayName, startDate, endDate, flagTimeSlotsEnabled: isRun } = event;
  const { t } = useTranslation("events", { keyPrefix: "eventCard.status" });
  const format = useFormat();
  const time = isRun && endDate ? format.dayRange(startDate, endDate) : format.venueTime(startDate, { fallback: "" });
  const status = (isEventCancelled(event) && t("cancelled")) || (isDayUnknown(event) && t("postponed"));
  return <p className="tw:font-medium tw:text-ink">{[displayName, time, status].filter(Boolean).join(" · ")}</p>;
}
