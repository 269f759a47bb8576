import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { sentenceList } from "@/kit/values/sentence-list";
import { statusOf, type OrderTicket } from "./order";

interface ResendAfterwardsProps {
  tickets: OrderTicket[];
  /** Whoever sits elsewhere in the same room need not come in again. */
  isOtherSeat?: boolean;
}

/**
 * Nobody is sent their tickets anew because they get another type, time slot or seat, and the door remembers them. A
 * friend who was handed one has it in a mailbox of their own, where the buyer's email doesn't arrive.
 */
export function ResendAfterwards({ tickets, isOtherSeat }: ResendAfterwardsProps) {
  const { t } = useTranslation("orders", { keyPrefix: "modal.ticketBulkUpdate" });
  const format = useFormat();
  const emails = [...new Set(tickets.flatMap(({ email }) => email.trim() || []))];
  return (
    <div className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
      {sentenceList(
        "",
        emails.length ? t("resendAfterwardsTo", { emails: format.and(emails) }) : t("resendAfterwards"),
        !isOtherSeat && tickets.some((ticket) => statusOf(ticket) === "checked in") && t("staysCheckedIn"),
      )}
    </div>
  );
}
