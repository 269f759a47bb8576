import { useTranslation } from "react-i18next";
import { clockTime } from "./form/wall-clock";

/** Tells of sales that stop before the event starts, as they do once it has moved to a later day. */
export function useSalesEndHint(salesEnd: string | undefined, eventStart: string | undefined): string | undefined {
  const { t } = useTranslation("events");
  return clockTime(salesEnd) < clockTime(eventStart) ? t("dates.salesEndBeforeStart") : undefined;
}
