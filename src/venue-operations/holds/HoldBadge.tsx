import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { VenueHold } from "../work/records";
import { useHoldTexts } from "./useHoldTexts";

/** A hold's place in the queue, or what has become of it. */
export function HoldBadge({ hold: { status, rank } }: { hold: VenueHold }) {
  const { t } = useTranslation("venueOps");
  const { rankText } = useHoldTexts();
  return (
    <StatusBadge
      status={status}
      exceptions={{ hold: "tertiary" }}
      text={status === "hold" ? rankText(rank) : t(`holds.status.${status}`)}
    />
  );
}
