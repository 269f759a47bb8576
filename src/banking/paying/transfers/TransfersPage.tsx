/*
 * Shows a brand's transfers in a paged table with filters, and opens the details of one or the
 * form for a new one. Which dialog is open lives in the address, not in React state: row clicks,
 * the send button and the close handlers go through one function that rewrites the address, and
 * the page renders from what it then reads there. A second, shorter list of scheduled transfers
 * appears above the main one when the main one doesn't show them all. Pausing and resuming
 * transfers runs beside this, through a confirmed write that shares only the brand and the
 * permission with the rest.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate, useSearchParams } from "react-router";
import { useIsHere } from "@/kernel/lists/useGoOn";
import { useStepBack } from "@/kernel/lists/useStepBack";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { vaultTransfersWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { sentences } from "@/kit/values/sentences";
import { formatBankingMoney } from "../../money/amounts";
import { accountEnding, useBeneficiary, usePaidRecipient } from "../../recipients/beneficiary";
import { useBankingWrite } from "../../useBankingWrite";
import { formatBatchDate, recipientLabel } from "../payment-rules";
import { TransferStatusBadge } from "../status-badges";
import { changeClientTransfers, useClientTransferAccess, type AccessChange } from "../transfer-access";
import { PendingPaymentNotice } from "./PendingPaymentNotice";
import { pollWhileOnTheirWay, settleListedTransfers, transfersQuery, type Transfer } from "./transfer-service";
import { TransferDetails } from "./TransferDetails";
import { TransferDialog } from "./TransferDialog";

/**
 * The order here is the order in the dropdown. Each value is sent as the filter and also picks its
 * label under "status.", so a new entry needs a translation as well.
 */
const FILTERED_STATUSES = ["SCHEDULED", "PROCESSING", "PAID", "FAILED", "CANCELLED"];

/**
 * A component of its own because it calls hooks. The table's render callback runs once per row,
 * and hooks called straight from it would change in number with the rows.
 */
function RecipientCell({ transfer }: { transfer: Transfer }) {
  const { name, bankHint } = usePaidRecipient(useOpenBrand().id, transfer);
  return <NotedCell notes={accountEnding(bankHint)}>{recipientLabel(name)}</NotedCell>;
}

/**
 * Both tables take these columns, so a change here shows in the waiting card and in the main list
 * alike.
 */
function useColumns(): DataTableColumn<Transfer>[] {
  const { t } = useTranslation("banking", { keyPrefix: "transfers" });
  return [
    {
      key: "recipient",
      title: t("field.recipient"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      render: (transfer) => <RecipientCell transfer={transfer} />,
    },
    { key: "reference", title: t("createModal.reference"), width: "minmax(140px, 2fr)" },
    {
      key: "transferDate",
      title: t("field.date"),
      isMobileSummary: true,
      // An empty date must fall back to the creation time too, which is why this is || and not ??.
      render: ({ transferDate, createdAt }) => formatBatchDate(transferDate || createdAt),
    },
    {
      key: "status",
      title: t("field.status"),
      isMobileSummary: true,
      render: ({ status }) => <TransferStatusBadge status={status} />,
    },
    {
      key: "amount",
      title: t("field.amount"),
      align: "right",
      isMobileSummary: true,
      render: ({ amount }) => formatBankingMoney(amount),
    },
  ];
}

export function BankingTransfersPage() {
  const { t } = useTranslation("banking", { keyPrefix: "transfers" });
  // The translator above is bound to the "transfers" prefix. This one reaches keys beside it, such
  // as "documentTitle.transfers" and "errors.loadTransfers".
  const { t: tBanking } = useTranslation("banking");
  const format = useFormat();
  const navigate = useNavigate();
  const brandId = useOpenBrand().id;
  // Decides on the send button, on pausing and resuming, and on the form itself, so an address
  // with create=1 opens nothing for a user without this right. The lists and the details don't
  // depend on it.
  const mayManage = useMay("brand.moveMoney");
  // While this is being read, the pause action stays hidden, so that it isn't offered for
  // transfers that turn out to be paused already.
  const { data: access, isLoading: isReadingAccess } = useClientTransferAccess(brandId);
  const columns = useColumns();
  const transfers = usePagedList(transfersQuery(brandId), {
    filters: { status: "", period: "" },
    // Gives 3000 ms while at least one of the rows is PROCESSING and false otherwise, so polling
    // ends once the last of them has moved on.
    refetchInterval: (_, rows) => pollWhileOnTheirWay(rows),
  });
  const waiting = usePagedList(transfersQuery(brandId, { status: "SCHEDULED" }), { prefix: "waiting-", pageSize: 5 });
  const isScheduled = ({ status }: Transfer) => status === "SCHEDULED";
  // Counts only the scheduled rows on the page of the main list that is loaded now. With 7 waiting
  // in total and 3 of them here, 7 > 3 brings up the card; with 3 and 3 it would only repeat what
  // is on screen, so it stays away.
  const inSight = transfers.table.data.filter(isScheduled).length;
  // A card that came or went with a filter would push the filters away. Not every bank filters by a state.
  const isWaitingUnseen =
    (transfers.data || transfers.isError) &&
    !transfers.isNarrowed &&
    waiting.total > inSight &&
    waiting.table.data.every(isScheduled);
  // The action is also part of the translation keys: "pause" reads access.pauseTitle,
  // access.pauseBody, access.pause and access.pauseDone. Another action needs all four texts.
  const changeAccess = useBankingWrite({
    brandId,
    write: (change: AccessChange, attempt) => changeClientTransfers(brandId, change, attempt),
    confirm: ({ action }) => ({
      title: t(`access.${action}Title`),
      message: t(`access.${action}Body`),
      confirmLabel: t(`access.${action}`),
    }),
    success: (_, { action }) => t(`access.${action}Done`),
  });
  useWalkthrough(vaultTransfersWalkthrough, { enabled: !!transfers.data });

  /** The bank has told this page of the latest payment, so there is nothing to check. */
  const [hasSent, setSent] = useState(false);
  // Filled when the send button is clicked, from the rows listed at that moment. A form opened by
  // the address alone gets undefined here.
  const [found, setFound] = useState<Transfer>();
  const [address, setAddress] = useSearchParams();
  const openId = address.get("transfer");
  // Null on an entry opened straight from a link. Closing then edits the address, as there is no
  // list entry of ours to step back to.
  const { state } = useLocation();
  const stepBack = useStepBack();
  const isHere = useIsHere();
  // The form isn't mounted while this loads, so it has the payee on its first render. If the read
  // fails, it opens without one.
  const payee = useBeneficiary(brandId, address.get("payee") ?? "");
  // Called without an argument, it closes whichever dialog is open.
  function show(dialog?: { create: "1" } | { transfer: string }) {
    if (!isHere()) return;
    // The entry before this one is the bare list, so going back closes the dialog without leaving
    // a second copy of the list in the history.
    if (!dialog && state?.isOverList) return stepBack();
    // True only for a transfer opened from the bare list, and only that adds a history entry.
    // Going from one transfer to another replaces the entry and keeps its state, so a single step
    // back still leads to the list.
    const isOverList = !!dialog && "transfer" in dialog && !openId && !address.has("create");
    // Pairs are kept as they are, so a name that occurs twice survives. From
    // "?status=PAID&create=1&payee=7", showing transfer 9 leads to "?status=PAID&transfer=9".
    const kept = [...address].filter(([name]) => !["create", "payee", "transfer"].includes(name));
    setAddress([...kept, ...Object.entries(dialog ?? {})], {
      replace: !isOverList,
      preventScrollReset: true,
      state: isOverList ? { isOverList } : state,
    });
  }
  const open = ({ id }: Transfer) => show({ transfer: id });
  const statuses = FILTERED_STATUSES.map((value) => ({ value, label: t(`status.${value}`) }));

  return (
    <DashboardSectionShell
      title={tBanking("documentTitle.transfers")}
      subtitle={t("subtitle")}
      secondaryActions={[
        { label: t("paySeveral"), onClick: () => void navigate(`/brand/${brandId}/banking/payment-batches`) },
        mayManage &&
          !isReadingAccess &&
          !access?.paused && {
            label: t("access.pause"),
            // The revision is the one last read, so the write names the state that the user was
            // looking at.
            onClick: () => changeAccess.start({ action: "pause", revision: access?.revision }),
          },
      ]}
      actions={
        mayManage && (
          <Button
            startIcon={<Icon name="money-send" />}
            disabled={access?.paused}
            onClick={() => {
              // Must use the rows as they are at the click: what the user could see before opening
              // the form is what tells a new payment from a repeated one.
              setFound(settleListedTransfers(brandId, transfers.data ?? []));
              show({ create: "1" });
            }}
          >
            {t("createModal.title")}
          </Button>
        )
      }
    >
      {access?.paused && (
        <Callout iconName="warning">
          <p>
            {sentences(
              t("access.paused"),
              access.updatedBy.name &&
                t("access.pausedBy", { name: access.updatedBy.name, date: format.moment(access.updatedAt) }),
            )}
          </p>
          {mayManage && (
            <Button
              variant="tertiary"
              className="tw:mt-2"
              onClick={() => changeAccess.start({ action: "resume", revision: access.revision })}
            >
              {t("access.resume")}
            </Button>
          )}
        </Callout>
      )}
      {!hasSent && (
        <PendingPaymentNotice
          brandId={brandId}
          listed={transfers.data ?? []}
          onOpen={(transfer) => show({ transfer })}
        />
      )}
      {isWaitingUnseen && (
        <Card title={t("waitingTitle")} data-walkthrough="vault-transfers-pending">
          <DataTable
            {...waiting.table}
            aria-label={t("waitingTitle")}
            isPaginationEnabled={waiting.total > 5}
            columns={columns}
            onRowClick={open}
          />
        </Card>
      )}
      <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough="vault-transfers-list">
        {!transfers.isEmpty && (
          <FilterBar {...transfers.filterBar}>
            <Select
              isClearable
              ariaLabel={t("field.status")}
              placeholder={t("allStatuses")}
              options={statuses}
              value={statuses.find(({ value }) => value === transfers.filters.status) ?? null}
              onChange={(option) => transfers.setFilters({ status: option?.value ?? "" })}
            />
            <PeriodPicker
              value={transfers.filters.period || "allTime"}
              presets={["allTime", "last30Days", "last3Months", "thisYear"]}
              onChange={(period) => transfers.setFilters({ period: period === "allTime" ? "" : period })}
            />
          </FilterBar>
        )}
        <LoadState
          of={transfers}
          failedTitle={tBanking("errors.loadTransfers")}
          isEmpty={() => transfers.isEmpty}
          empty={<EmptyState iconName="money-send" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable
              {...transfers.table}
              aria-label={tBanking("documentTitle.transfers")}
              columns={columns}
              emptyViewProps={{ emptyDataTitle: t("noMatches") }}
              onRowClick={open}
            />
          )}
        </LoadState>
      </div>
      {mayManage && address.get("create") === "1" && !payee.isLoading && (
        <TransferDialog
          brandId={brandId}
          payee={payee.data}
          found={found}
          onSent={(transfer) => {
            setSent(true);
            // The address still has create=1, so this replaces the entry: the form goes, the
            // details open, and the back button doesn't return to a form already sent.
            open(transfer);
          }}
          onClose={() => show()}
        />
      )}
      {openId && <TransferDetails key={openId} brandId={brandId} transferId={openId} onClose={() => show()} />}
      {changeAccess.dialog}
    </DashboardSectionShell>
  );
}
