/*
 * Shows an export's row counts on one line and, if its events were cut off, the limit below.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { ExportSummary } from "./transaction-exports";

export function ExportSummaryText({ summary: { rows, eventsTruncated, eventLimit } }: { summary: ExportSummary }) {
  const { t } = useTranslation("brandSales", { keyPrefix: "export.summary" });
  const format = useFormat();
  // A null count is skipped but 0 is shown; without rows there is no line.
  const counts = Object.entries(rows ?? {}).flatMap(([name, count]) =>
    count === null ? [] : [t(name, { value: format.number(count) })],
  );
  return (
    <>
      {counts.length > 0 && <p>{counts.join(" · ")}</p>}
      {eventsTruncated && eventLimit !== null && <p>{t("truncated", { limit: format.number(eventLimit) })}</p>}
    </>
  );
}
