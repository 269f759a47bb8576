import { useTranslation } from "react-i18next";
import { toFormClock } from "./wall-clock";

/** The programme follows an event to another day, but not to another hour. */
export function OtherHourNotice({ saved, start }: Record<"saved" | "start", string | undefined>) {
  const { t } = useTranslation("events");
  const [before, now] = [saved, start].map((time) => toFormClock(time).slice(11, 16));
  return before && now && before !== now ? (
    <output className="tw:text-sm tw:text-caution">{t("dates.hoursStay")}</output>
  ) : null;
}
