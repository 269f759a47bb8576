import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useSpaceName } from "../spaces/useSpaceName";
import { lastDayOf, type VenueHold } from "../work/records";

/** How holds are written everywhere. */
export function useHoldTexts() {
  const { t } = useTranslation("venueOps");
  const format = useFormat();
  const spaceNameOf = useSpaceName();
  const rankText = (rank: number) => t("holds.rankHold", { count: rank, ordinal: true });
  return {
    rankText,
    spaceNameOf,
    /** The values that the texts about a hold name. */
    namesOf: (hold: VenueHold) => ({
      holdFor: hold.holdFor,
      space: spaceNameOf(hold) || t("shared.theSpace"),
      dates: format.dayRange(hold.startsOn, lastDayOf(hold)),
    }),
    /** Until when something has to happen. */
    deadlineOf: ({ status, expiresOn, respondBy }: VenueHold): string => {
      if (status === "challenged") return format.moment(respondBy);
      return status === "hold" ? format.day(expiresOn) : format.day(null);
    },
  };
}
