/*
 * Words the volunteer programme's dates and failures through one translation namespace. Shift
 * times come from the shared `shiftTimes`, under a signature that takes two plain strings.
 */
import { useTranslation } from "react-i18next";
import { failureCode, failureMessage, isNetworkFailure } from "@/kernel/api/failures";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { useFormat } from "@/kernel/format/useFormat";
import { shiftTimes } from "./shift-times";

/** The texts of the volunteer programme: for the team, for applicants and for volunteers' own pages. */
export function useVolunteeringLabels() {
  const { t } = useTranslation("eventVolunteering");
  const format = useFormat();
  const { dayLabel, when } = shiftTimes(format);
  return {
    t,
    format,
    dayLabel,
    /** "Sat 12 Jun, 18:00–02:00" */
    shiftTimes: (startsAt: string, endsAt: string) => when({ startsAt, endsAt }),
    errorText(failure: unknown): string {
      if (isNetworkFailure(failure)) return failureMessage(failure);
      // The server's code comes first here, so a refusal with a reason keeps its own text;
      // "forbidden" only serves refusals without a code.
      const code = failureCode(failure) ?? (isForbiddenError(failure) ? "forbidden" : "generic");
      return t([`errors.${code}`, "errors.generic"]);
    },
  };
}
