import { useTranslation } from "react-i18next";
import { statusOf, type OrderTicket } from "./order";

/** Nobody is sent their tickets anew because they get another type, time slot or seat, and the door remembers them. */
export function ResendAfterwards({ moved = [] }: { moved?: OrderTicket[] }) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.ticketBulkUpdate" });
  return (
    <div className="tw:text-sm tw:text-ink-soft">
      <p>{t("resendAfterwards")}</p>
      {moved.some((ticket) => statusOf(ticket) === "checked in") && <p>{t("staysCheckedIn")}</p>}
    </div>
  );
}
