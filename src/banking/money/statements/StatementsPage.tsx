/*
 * Shows a brand's statement page: the request form on top and the list of earlier exports below.
 * The list refetches itself while an export is being prepared, so a row turns ready without a
 * reload. When the server asks for verification this polling stops, and a callout offers a button
 * that checks progress on demand. Ready rows can be downloaded. Both the check and the download
 * run as brand writes that turn failures into texts.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { comma } from "@/kit/values/sentences";
import { vaultStatementsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { failureText } from "../failure-text";
import { checkStatementProgress, downloadStatement, isPreparing, statementsQuery } from "./statement-service";
import type { StatementExport } from "./statement-service";
import { StatementForm } from "./StatementForm";
import { useBrandWrite } from "../../requests/useBrandWrite";

const POLL_MS = 3000;
export function StatementsPage() {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "statements" });
  const format = useFormat();
  const brand = useOpenBrand();
  useWalkthrough(vaultStatementsWalkthrough);
  const list = usePagedList(statementsQuery(brand.id), {
    // Yields the interval only while some row is still preparing and no verification is needed;
    // otherwise it is false, which ends the polling. An empty list doesn't poll either.
    refetchInterval: (meta, rows) => !meta.needsVerification && rows.some(isPreparing) && POLL_MS,
  });
  const check = useBrandWrite({
    brandId: brand.id,
    // Passes the loaded rows along, or an empty list if nothing has loaded yet. It runs only from
    // the callout's button, never by itself.
    write: () => checkStatementProgress(brand.id, list.data ?? []),
    failure: () => t("errors.checkFailed"),
  });
  const download = useBrandWrite({
    brandId: brand.id,
    // Takes the whole row, because the pending input is later compared with each row to find the
    // one in progress.
    write: (row: StatementExport) => downloadStatement(brand.id, row),
    // Keys are failure codes or HTTP statuses, so a missing export (404) and an expired one (410)
    // get separate texts. Whatever matches nothing gets the general download message.
    failure: (failure) =>
      failureText(failure, {
        EXPORT_NOT_READY: t("errors.notReady"),
        EXPORT_FAILED: t("errors.downloadFailedStatement"),
        DOWNLOAD_NOT_RECORDED: t("errors.downloadNotRecorded"),
        404: t("errors.notFound"),
        410: t("errors.expired"),
        503: t("errors.providerUnavailable"),
      }) ?? t("errors.downloadFailed"),
  });

  const titleOf = ({ kind }: StatementExport) => t(`kindShort.${kind}`);
  const rangeOf = ({ fromDate, toDate }: StatementExport) =>
    t("rangeText", { from: format.venueDay(fromDate), to: format.venueDay(toDate) });
  // A ready export shows until when it is available, or no hint if it has no expiry. Other
  // statuses build the text key from their name, so a new status needs both a label and a hint
  // text.
  const hintOf = ({ status, expiresAt }: StatementExport) =>
    status === "ready" ? expiresAt && t("availableUntil", { date: format.day(expiresAt) }) : t(`${status}Hint`);

  const columns: DataTableColumn<StatementExport>[] = [
    {
      key: "statement",
      title: t("column.statement"),
      width: "minmax(240px, 2.5fr)",
      // An export without listed currencies covers them all: joining an empty list gives an empty
      // text, which falls through to the all-currencies label.
      render: (row) => (
        <NotedCell
          notes={[rangeOf(row), row.currencies.join(comma()) || t("allCurrencies"), t(`format.${row.format}`)]}
        >
          {titleOf(row)}
        </NotedCell>
      ),
    },
    { key: "requestedBy", title: t("column.requestedBy"), render: ({ requestedBy }) => requestedBy.name || "—" },
    {
      key: "status",
      title: t("column.status"),
      width: "minmax(300px, 2fr)",
      isMobileSummary: true,
      disableRowExpand: true,
      // The download button exists only for ready rows. Its spinner compares export ids, so a
      // running download marks its own row and leaves the others as they are. The label for screen
      // readers adds title and range, since the visible word is the same in each row.
      render: (row) => (
        <div className="tw:flex tw:w-full tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <NotedCell notes={[hintOf(row)]}>
            <StatusBadge size="small" status={row.status} text={t(`status.${row.status}`)} />
          </NotedCell>
          {row.status === "ready" && (
            <Button
              variant="tertiary"
              size="xs"
              startIcon={<Icon name="download" />}
              aria-label={t("downloadLabel", { title: titleOf(row), range: rangeOf(row) })}
              isLoading={download.pendingInput?.exportId === row.exportId}
              onClick={() => download.start(row)}
            >
              {t("download")}
            </Button>
          )}
        </div>
      ),
    },
  ];

  // The form and the callout stand outside LoadState, so a list that is loading, empty or failed
  // doesn't hide them. Before the first answer there is no meta, and the callout stays away. The
  // table is passed as a function so that it is built only when LoadState calls for it.
  return (
    <DashboardSectionShell title={t("pageTitle")} subtitle={t("pageSubtitle")}>
      <StatementForm brand={brand} />
      <section data-walkthrough="vault-statements-list" className="tw:flex tw:flex-col tw:gap-3">
        <SectionHeader level={2} title={t("listTitle")} />
        {!!list.meta?.needsVerification && (
          <Callout iconName="lock">
            {t("verifyToCheck")}
            <Button variant="tertiary" size="xs" isLoading={check.isPending} onClick={() => check.start()}>
              {t("checkProgress")}
            </Button>
          </Callout>
        )}
        <LoadState
          of={list}
          failedTitle={t("listError")}
          isEmpty={() => list.isEmpty}
          empty={<EmptyState iconName="document-copy" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable {...list.table} aria-label={t("listTitle")} columns={columns} getRowId={(row) => row.exportId} />
          )}
        </LoadState>
      </section>
    </DashboardSectionShell>
  );
}
