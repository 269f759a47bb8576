/*
 * Lists the bank details that payees have handed in for a brand, and offers approval or rejection
 * where the server allows it. Availability is checked twice: first by the tenant's own flag, then
 * by the error code of the list request. A click on a decision button stores the mode and the
 * recipient, which opens the dialog, and closing it clears them. The buttons in a row depend on
 * that recipient's trust data, while ownership only controls the notice above the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { commissionBankDetailsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { parsePayoutFailure } from "../commission/commission-failures";
import { commissionAddress } from "../commission-paths";
import { PayoutsNotAvailable } from "../payouts/PayoutsNotAvailable";
import { useTeamTenant } from "../commission/useTeamTenant";
import { bankCountryName } from "./bank-country";
import { bankReviewQuery, type Decision, type PayeeBankAccount } from "./bank-review";
import { BankDetailsDecisionDialog } from "./BankDetailsDecisionDialog";
import { inPayoutWords } from "../commission/load-failure";

const { anchors } = commissionBankDetailsWalkthrough;

/**
 * Turns reason codes into translation keys. A code that isn't listed gives undefined, and the
 * decision cell then stays empty.
 */
const WHY_NOT: Partial<Record<string, string>> = { own_details: "ownDetails", owner_only: "ownerOnly" };

/**
 * The list is a component of its own so that its hooks, and with them the request, run only when
 * the tenant has payouts.
 */
export function BankDetailsPage() {
  return useTeamTenant().hasPayouts ? <BankDetailsList /> : <PayoutsNotAvailable />;
}

function BankDetailsList() {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "bankDetails" });
  const ownsBrand = useOpenBrand().isOwner;
  const tenant = useTeamTenant();
  // Starts with the waiting entries, 25 to a page, and sets a stale time of 60,000 milliseconds,
  // which is one minute.
  const list = usePagedList(bankReviewQuery(tenant.id), {
    filters: { status: "waiting" },
    pageSize: 25,
    staleTime: 60_000,
  });
  // Holds both the mode and the recipient, so the dialog needs no lookup in the list and keeps its
  // data if the row disappears after a reload.
  const [decision, setDecision] = useState<Decision>();
  const columns = useColumns(setDecision);
  const isAll = list.filters.status === "all";
  // The answer that came with the list wins, even when it is false, because `??` only passes over
  // null and undefined. Until it arrives, the flag of the open brand decides whether the notice
  // shows.
  const isOwner = list.meta?.is_owner ?? ownsBrand;
  // Enabled only with at least one row, because the anchor around the decision buttons is rendered
  // inside the rows.
  useWalkthrough(commissionBankDetailsWalkthrough, { enabled: !!list.data?.length });

  // Replaces the page only when there are no rows to keep; if a reload fails later, the rows stay
  // below a notice. This return has to come after the hooks, which React needs in the same order
  // on each render.
  if (!list.data && parsePayoutFailure(list.error).code === "not_available") return <PayoutsNotAvailable />;
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("intro")}
      back={{ to: commissionAddress(tenant), label: t("back") }}
    >
      {!isOwner && <Callout>{t("ownersDecide")}</Callout>}
      <TabsGroup
        aria-label={t("showLabel")}
        selectedValue={isAll ? "all" : "waiting"}
        onChange={(status) => list.setFilters({ status })}
        tabs={[
          { value: "waiting", label: t("showWaiting") },
          { value: "all", label: t("showAll") },
        ]}
      />
      {list.isError && list.data && (
        <Callout role="alert" iconName="warning">
          {t("stale")}
        </Callout>
      )}
      <div data-walkthrough={anchors.bankDetailsList}>
        <LoadState
          of={inPayoutWords(list)}
          failedTitle={t("loadFailedTitle")}
          isEmpty={(rows) => !rows.length && !list.table.isLoading}
          empty={
            <EmptyState
              iconName="cash-money"
              title={t(isAll ? "emptyAllTitle" : "emptyWaitingTitle")}
              description={t("emptyBody")}
            />
          }
        >
          {() => (
            <DataTable {...list.table} aria-label={t("title")} getRowId={(row) => row.recipientId} columns={columns} />
          )}
        </LoadState>
      </div>
      {decision && (
        <BankDetailsDecisionDialog brandId={tenant.id} decision={decision} onClose={() => setDecision(undefined)} />
      )}
    </DashboardSectionShell>
  );
}

/**
 * Takes the setter of the page's decision state, so a click in a cell opens the dialog without the
 * table knowing about it.
 */
function useColumns(open: (decision: Decision) => void): DataTableColumn<PayeeBankAccount>[] {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "bankDetails" });
  const format = useFormat();
  const locale = useLocale();

  // Gives the decision cell one of three contents: the two buttons, a sentence on why this user
  // can't decide, or nothing when the reason is not a known one.
  function decisionOf(recipient: PayeeBankAccount) {
    const { canApprove, actionId, cannotApproveReason, state } = recipient.trust;
    const why = WHY_NOT[cannotApproveReason];
    // Both buttons depend on this check, so someone who can't approve can't reject here either.
    // The id is compared with null itself, so that no other falsy value counts as missing.
    if (!canApprove || actionId === null)
      return why && <span className="tw:text-sm tw:whitespace-normal tw:text-ink-soft">{t(why)}</span>;
    // During the cooling-down time only approval is disabled; a rejection can be sent at once.
    return (
      <div className="tw:flex tw:gap-2" data-walkthrough={anchors.bankDetailsDecide}>
        {(["approve", "reject"] as const).map((mode) => (
          <Button
            key={mode}
            variant="tertiary"
            size="xs"
            disabled={mode === "approve" && state === "cooling_down"}
            onClick={() => open({ mode, recipient })}
          >
            {t(mode)}
          </Button>
        ))}
      </div>
    );
  }

  return [
    { key: "name", title: t("person"), width: "minmax(140px, 1.2fr)", render: ({ name }) => name || t("unnamed") },
    {
      key: "display",
      title: t("bank"),
      width: "minmax(180px, 1.5fr)",
      isMobileSummary: true,
      // Two cells are nested because there are two separate notes: the inner one for the bank's
      // country, the outer one for the details that were replaced. Each is left out when its value
      // is empty.
      render: ({ display, bankCountryCode: country, changedFrom }) => (
        <NotedCell notes={changedFrom && t("changedFrom", { display: changedFrom })}>
          <NotedCell notes={country && t("bankIn", { country: bankCountryName(country, locale) })}>
            {display || t("noHint")}
          </NotedCell>
        </NotedCell>
      ),
    },
    { key: "currency", title: t("currency"), width: "96px" },
    {
      key: "requestedAt",
      title: t("received"),
      width: "minmax(176px, 1fr)",
      render: ({ requestedAt }) => format.moment(requestedAt),
    },
    {
      key: "trust.state",
      title: t("status"),
      width: "minmax(200px, 1.5fr)",
      isMobileSummary: true,
      // The ready time is noted only during cooling down and only if one is given. A state without
      // a text of its own falls back to "state.other".
      render: ({ trust: { state, readyAt } }) => (
        <NotedCell notes={state === "cooling_down" && readyAt && t("readyFrom", { time: format.moment(readyAt) })}>
          <StatusBadge status={state} text={t([`state.${state}`, "state.other"])} />
        </NotedCell>
      ),
    },
    { key: "decision", title: t("decision"), width: "190px", isMobileSummary: true, render: decisionOf },
  ];
}
