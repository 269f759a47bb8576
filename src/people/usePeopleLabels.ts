/*
 * Supplies the texts for people on shifts, and the record type that `recordLine` puts into one
 * line. Failures are worded in a fixed order: network trouble first, then a missing right, then
 * the server's own code, with a general text last.
 */
import { useTranslation } from "react-i18next";
import { failureCode, failureDetails, failureMessage, isNetworkFailure } from "@/kernel/api/failures";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { number, optional, record, type Infer } from "@/kernel/api/record";
import { useFormat } from "@/kernel/format/useFormat";
import { shiftTimes } from "./shift-times";

/** How somebody has done at the brand's events so far. */
export const PersonRecord = record({
  shiftsWorked: number,
  hoursWorked: number,
  turnedUpPercent: optional(number),
  noShows: number,
  lateCancels: number,
});
export type PersonRecord = Infer<typeof PersonRecord>;

/** The texts of whoever works on shifts: for the team, and for people's own pages. */
export function usePeopleLabels() {
  const { t } = useTranslation("eventPeople");
  const format = useFormat();
  return {
    t,
    format,
    ...shiftTimes(format),
    instantLabel: (instant: string | null) => format.moment(instant),
    errorText(failure: unknown): string {
      if (isNetworkFailure(failure)) return failureMessage(failure);
      // Every error text is given `age`, though it may not use it; without `min_age` in the
      // details it is an empty string.
      const age = String(failureDetails(failure).min_age ?? "");
      const code = isForbiddenError(failure) ? "forbidden" : (failureCode(failure) ?? "generic");
      return t([`errors.${code}`, "errors.generic"], { age });
    },
    // Shifts and hours are shown even at 0, absences and late cancellations only above 0. A
    // `turnedUpPercent` of 0 is shown too, because only null means that there is none.
    recordLine: ({ shiftsWorked, hoursWorked, turnedUpPercent, noShows, lateCancels }: PersonRecord) =>
      [
        t("record.shifts", { count: shiftsWorked }),
        t("record.hours", { count: hoursWorked }),
        turnedUpPercent !== null && t("record.turnedUp", { percent: turnedUpPercent }),
        noShows > 0 && t("record.noShows", { count: noShows }),
        lateCancels > 0 && t("record.lateCancels", { count: lateCancels }),
      ]
        .filter(Boolean)
        .join(" · "),
  };
}
