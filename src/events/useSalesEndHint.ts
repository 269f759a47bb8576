import { useTranslation } from "react-i18next";
import { isDayUnknown, type Dated } from "@/kernel/events/event-time";
import { clockTime } from "./form/wall-clock";

interface EventTimes extends Partial<Dated> {
  /** The last entry. */
  checkInEnd?: string | null;
}

/**
 * Tells of sales that stop before the event starts, as they do once it has moved to a later day, and of those that go
 * on when nobody gets in any more.
 */
export function useSalesEndHint(salesEnd: string | undefined, times: EventTimes): string | undefined {
  const { t } = useTranslation("events");
  if (isDayUnknown(times)) return undefined;
  const [end, start, lastEntry] = [salesEnd, times.startDate, times.checkInEnd].map(clockTime);
  if (end! < start!) return t("dates.salesEndBeforeStart");
  // A last entry from before the event moved doesn't count.
  return end! > lastEntry! && !(lastEntry! < start!) ? t("dates.salesAfterLastEntry") : undefined;
}
