/*
 * Turns the raw states, codes, times and counts of registration into display text, through the
 * "eventRegistration" catalogue and the shared formats.
 */
import { useSectionLabels } from "@/workspace/useSectionLabels";

/** The texts of the registration desk, its badges and kiosks. */
export function useRegistrationLabels() {
  const { t, format, errorMessage } = useSectionLabels("eventRegistration");
  return {
    t,
    errorText: errorMessage,
    dateTimeLabel: (moment: string | null) => format.moment(moment, { fallback: "" }),
    countLabel: format.number,
    stateLabel: (state: string) => t(`states.${state}`),
    refusalLabel: (code: string) => t([`refusals.${code}`, "refusals.other"]),
    // An empty name counts as none, too.
    nameOf: ({ personName }: { personName: string | null }) => personName || t("badge.guest"),
  };
}
