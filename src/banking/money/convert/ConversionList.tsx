/*
 * Lists a brand's conversions page by page and offers to cancel those that still can be. While a
 * loaded row is under way the list polls, and `useMoneyFollows` watches the same rows to refresh
 * the activity and the wallet balance once one moves on. The cancel button puts its row into
 * `cancelling`, which mounts the dialog, and closing the dialog clears it.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatBankingMoney } from "../amounts";
import { bankingKeys, vaultMoneyKeys } from "../../banking-keys";
import { CancelConversionDialog } from "./CancelConversionDialog";
import { conversionsQuery, isUnderWay, type FxConversion } from "./conversion";
import { ConversionStatus } from "./ConversionStatus";

const POLL_MS = 15_000;

/** When one of the conversions under way has moved on, so has the money. */
function useMoneyFollows(brandId: string, rows: FxConversion[] = []) {
  // The status is part of the text, so a step between two states under way counts as well as a row
  // that leaves them. "7AWAITING_FUNDS" becomes "7SCHEDULED", and then nothing once it has
  // settled.
  const underWay = rows.filter(isUnderWay).map(({ conversionId, status }) => conversionId + status);
  // Joined into one string because effects compare by identity: a new array on each render would
  // run the effect each time.
  const now = underWay.join();
  const before = useRef(now);
  useEffect(() => {
    // An empty `before` means that nothing was under way, as before the first load. The first rows
    // to arrive therefore refresh nothing.
    if (before.current && before.current !== now)
      for (const keyOf of [vaultMoneyKeys.activityRoot, bankingKeys.walletBalance])
        void refresh({ queryKey: keyOf(brandId) });
    // Has to come after the comparison, or the two would be equal every time.
    before.current = now;
  }, [brandId, now]);
}

export function ConversionList({ brandId, mayManage }: { brandId: string; mayManage: boolean }) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "conversions" });
  const format = useFormat();
  // Keeps the row as it was when the button was pressed; later polls do not change what the dialog
  // was given.
  const [cancelling, setCancelling] = useState<FxConversion>();
  const list = usePagedList(conversionsQuery(brandId), {
    prefix: "conversions",
    pageSize: 10,
    // With no row under way this is false, which turns polling off. Otherwise the list is read
    // again every 15 seconds.
    refetchInterval: (_, rows) => rows.some(isUnderWay) && POLL_MS,
  });
  useMoneyFollows(brandId, list.data);
  const summaryOf = ({ sell, buy }: FxConversion) =>
    t("summary", { sell: formatBankingMoney(sell), buy: formatBankingMoney(buy) });

  const columns: DataTableColumn<FxConversion>[] = [
    {
      key: "conversion",
      title: t("column.conversion"),
      width: "minmax(220px, 2.5fr)",
      render: (row) => <NotedCell notes={[row.reason]}>{summaryOf(row)}</NotedCell>,
    },
    {
      key: "createdAt",
      title: t("column.booked"),
      width: "minmax(170px, 1.4fr)",
      isMobileSummary: true,
      render: (row) => <NotedCell notes={[row.createdBy.name]}>{format.moment(row.createdAt)}</NotedCell>,
    },
    {
      key: "rate",
      title: t("column.rate"),
      // Significant digits rather than decimals, so that small rates keep their precision:
      // 1.1734567 shows as 1.17346, and 0.00612345 in full.
      render: ({ rate }) => format.number(rate, { maximumSignificantDigits: 6 }),
    },
    { key: "settlesOn", title: t("column.arrives"), render: ({ settlesOn }) => format.venueDay(settlesOn) },
    {
      key: "status",
      title: t("column.status"),
      width: "minmax(200px, 1.4fr)",
      isMobileSummary: true,
      disableRowExpand: true,
      // The bank's `canCancel` decides where it is given, so a false hides the button even on a
      // row under way. The status is consulted just where the bank is silent.
      render: (row) => (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <ConversionStatus status={row.status} />
          {mayManage && (row.canCancel ?? isUnderWay(row)) && (
            <Button
              variant="tertiary"
              size="xs"
              aria-label={t("cancel.openLabel", { conversion: summaryOf(row) })}
              onClick={() => setCancelling(row)}
            >
              {t("cancel.open")}
            </Button>
          )}
        </div>
      ),
    },
  ];

  return (
    <section data-walkthrough="vault-activity-conversions" className="tw:flex tw:flex-col tw:gap-3">
      <SectionHeader level={2} title={t("listTitle")} />
      <LoadState
        of={list}
        failedTitle={t("loadError")}
        isEmpty={() => list.isEmpty}
        empty={<EmptyState iconName="sorting-arrows" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <DataTable
            {...list.table}
            aria-label={t("listTitle")}
            columns={columns}
            getRowId={({ conversionId }) => conversionId}
          />
        )}
      </LoadState>
      {cancelling && (
        <CancelConversionDialog brandId={brandId} conversion={cancelling} onClose={() => setCancelling(undefined)} />
      )}
    </section>
  );
}
