/*
 * Lists a brand's earlier exports and offers a download for those that are ready. The list
 * refreshes itself while an export is queued or running. Its rows share the one download handed in
 * by the parent, so a file being prepared from one row holds back the buttons of the others.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { Button } from "@/kit/actions/Button";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { useFormat } from "@/kernel/format/useFormat";
import { ExportSummaryText } from "./ExportSummaryText";
import { recentExportsQuery, type TransactionExport } from "./transaction-exports";
import type { ExportDownload } from "./useExportDownload";

const useTexts = () => useTranslation("brandSales", { keyPrefix: "export.recent" }).t;
const isUnfinished = ({ status }: TransactionExport) => status === "queued" || status === "running";

interface RecentProps {
  brandId: string;
  /**
   * Null while no export is followed; then no entry is left out on its account.
   */
  currentTaskId: string | null;
  download: ExportDownload;
}

export function RecentTransactionExports({ brandId, currentTaskId, download }: RecentProps) {
  const t = useTexts();
  const query = useQuery({
    ...recentExportsQuery(brandId),
    staleTime: 0,
    // A truthy answer from looksAgainAfter wins. Otherwise the list is fetched again after 3000 ms
    // as long as the last fetch had no error and some export is unfinished; false ends the
    // polling.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (!query.state.error && !!query.state.data?.some(isUnfinished) && 3000),
  });
  // Ids are numbers here but text in currentTaskId; without String the strict comparison would
  // never match and the followed export would be listed twice.
  const entries = query.data?.filter(({ taskId }) => taskId > 0 && String(taskId) !== currentTaskId);
  // Only a loaded, empty list hides the section. While entries is undefined the code goes on, so
  // that loading and a failed load can be shown.
  if (entries?.length === 0) return null;
  return (
    <section className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-4">
      <h3 className="tw:text-sm tw:font-semibold">{t("title")}</h3>
      {query.isPending && <output className="tw:text-sm tw:text-ink-soft">{t("loading")}</output>}
      {!entries && query.isError && <RefreshFailedAlert message={t("loadError")} onRetry={query.refetch} />}
      {entries && (
        <ul className="tw:flex tw:flex-col tw:gap-3">
          {entries.map((entry) => (
            <Entry key={entry.taskId} entry={entry} download={download} />
          ))}
        </ul>
      )}
    </section>
  );
}

/**
 * An expired export reads as expired whatever its status says. The spinner shows on the row whose
 * id equals pendingInput, while isPending disables the button in each row.
 */
function Entry({ entry, download }: { entry: TransactionExport; download: ExportDownload }) {
  const t = useTexts();
  const format = useFormat();
  const taskId = String(entry.taskId);
  const range = { from: format.day(entry.dateFrom), to: format.day(entry.dateTo) };
  return (
    <li className="tw:flex tw:items-center tw:justify-between tw:gap-3">
      <div className="tw:min-w-0 tw:text-xs tw:text-ink-soft">
        <p className="tw:text-sm tw:font-medium tw:text-ink">
          {entry.dateFrom && entry.dateTo ? t("range", range) : t("rangeUnknown")}
        </p>
        <p>
          {t("started", { date: format.moment(entry.startedAt) })} ·{" "}
          {t(`state.${entry.expired ? "expired" : entry.status}`)}
        </p>
        {entry.ready && entry.expiresAt && <ExportSummaryText summary={entry} />}
      </div>
      {entry.ready && (
        <Button
          variant="tertiary"
          size="sm"
          className="tw:shrink-0"
          aria-label={t("downloadLabel", range)}
          isLoading={download.pendingInput === taskId}
          disabled={download.isPending}
          onClick={() => download.start(taskId)}
        >
          {t("download")}
        </Button>
      )}
    </li>
  );
}
