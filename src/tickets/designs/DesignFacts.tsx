/*
 * Shows how many events use a design and who last changed it, and when.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { TicketDesign } from "../ticket-design-service";

/**
 * A null `eventCount` shows no line at all, while 0 reads as not used, hence the comparison with
 * null before the truth test.
 */
export function DesignFacts({ design: { eventCount, updatedBy, updatedAt } }: { design: TicketDesign }) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "details" });
  const format = useFormat();
  return (
    <div className="tw:text-sm tw:text-ink-soft">
      {eventCount !== null && <p>{eventCount ? t("usedBy", { count: eventCount }) : t("notUsed")}</p>}
      {updatedBy && <p>{t("changedBy", { name: updatedBy, date: format.day(updatedAt) })}</p>}
    </div>
  );
}
