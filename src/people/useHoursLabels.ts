/*
 * Turns minutes, shift times, flags and failures into translated text. The hook spreads the
 * helpers of `shiftTimes` into its result and builds its own on top of them, so `shiftWhen` words
 * times as the separate labels do. Nothing is kept between renders except what the translation and
 * format hooks hold.
 */
import { useTranslation } from "react-i18next";
import { failureCode, failureMessage, isNetworkFailure } from "@/kernel/api/failures";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { useFormat } from "@/kernel/format/useFormat";
import type { HoursLine } from "./hours-lines";
import { shiftTimes } from "./shift-times";

/** Refusals for lack of a right that say more than that. */
const OWN_FORBIDDEN_CODES = ["own_line", "not_allowed"];

/** The texts of worked hours: for the team, and for people's own pages. */
export function useHoursLabels() {
  const { t } = useTranslation("eventHours");
  const format = useFormat();
  const times = shiftTimes(format);

  function duration(total: number): string {
    // Splits the size without its sign, since flooring a negative would give the wrong hour: −90
    // becomes 1 and 30, and the minus is put back at the end.
    const [hours, minutes] = [Math.floor(Math.abs(total) / 60), Math.abs(total) % 60];
    const written = !hours
      ? t("time.minutesOnly", { minutes })
      : minutes
        ? t("time.hoursMinutes", { hours, minutes })
        : t("time.hoursOnly", { hours });
    return total < 0 ? `−${written}` : written;
  }

  return {
    t,
    format,
    ...times,
    duration,
    // A negative change already has its minus from `duration`, and zero gets no sign.
    change: (minutes: number) => (minutes > 0 ? `+${duration(minutes)}` : duration(minutes)),
    instantLabel: (instant: string | null) => format.moment(instant),
    shiftWhen({ startsAt, endsAt }: Pick<HoursLine, "startsAt" | "endsAt">): string {
      const isNextDay = startsAt.slice(0, 10) !== endsAt.slice(0, 10);
      const end = times.timeLabel(endsAt) + (isNextDay ? " +1" : "");
      return t("line.when", { day: times.dayLabel(startsAt), start: times.timeLabel(startsAt), end });
    },
    flagText: (flag: string) => t([`flags.${flag}`, "flags.other"]),
    flagHelp: (flag: string) => t([`flagHelp.${flag}`, "flagHelp.other"]),
    errorText(failure: unknown): string {
      if (isNetworkFailure(failure)) return failureMessage(failure);
      const code = failureCode(failure) ?? "generic";
      // A refusal without a code has become "generic" by now, so it also ends in the text about
      // leads.
      if (isForbiddenError(failure) && !OWN_FORBIDDEN_CODES.includes(code)) return t("errors.not_a_lead");
      return t([`errors.${code}`, "errors.generic"]);
    },
  };
}
