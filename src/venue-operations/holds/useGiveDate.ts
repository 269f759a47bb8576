/*
 * Offers one write for giving a challenged date away, which asks for confirmation first. The
 * caller starts it with the hold and has to render its dialog.
 */
import { useTranslation } from "react-i18next";
import type { VenueHold } from "../work/records";
import { useVenueWork, useVenueWrite } from "../work/venue-work";
import { decide } from "./holds";
import { useHoldTexts } from "./useHoldTexts";

/** Gives the date of a hold that didn't answer its challenge in time to the challenger. */
export function useGiveDate() {
  const { t } = useTranslation("venueOps");
  const { brandId } = useVenueWork();
  const { namesOf } = useHoldTexts();
  return useVenueWrite({
    write: (hold: VenueHold, attempt) => decide(brandId, hold, "give-date", {}, attempt),
    success: t("holds.dateTaken"),
    // The usual texts lack the challenger, so the name is added here for the title, the message
    // and the button alike.
    confirm(hold) {
      const names = { ...namesOf(hold), challenger: hold.challengerName };
      return {
        title: t("attention.takeDateTitle", names),
        message: t("attention.takeDateBody", names),
        confirmLabel: t("attention.takeDate", names),
      };
    },
  });
}
