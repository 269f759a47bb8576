import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { VenueHold } from "../work/records";

/** How holds are written everywhere. */
export function useHoldTexts() {
  const { t } = useTranslation("venueOps");
  const format = useFormat();
  const rankText = (rank: number) => t("holds.rankHold", { count: rank, ordinal: true });
  return {
    rankText,
    /** The values that the texts about a hold name. */
    namesOf: ({ holdFor, spaceName, startsOn, endsOn }: VenueHold) => ({
      holdFor,
      space: spaceName || t("shared.theSpace"),
      dates: format.dayRange(startsOn, endsOn || startsOn),
    }),
    /** Until when something has to happen. */
    deadlineOf: ({ status, expiresOn, respondBy }: VenueHold): string => {
      if (status === "challenged") return format.moment(respondBy);
      return status === "hold" ? format.day(expiresOn) : format.day(null);
    },
  };
}
