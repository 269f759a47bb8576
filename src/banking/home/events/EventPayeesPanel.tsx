/*
 * Lists the payees of one event, lets the user add, edit or change the status of each, and sends
 * the ticked ones on to payment. One read supplies both the payees and the suggestions still
 * offered for adding. Ticks are kept as ids and narrowed to payable payees on each render, and
 * that narrowed list drives the table, the count and the pay button. The dialog opens from a click
 * or from a suggestion named in the address, and closing it has to clear both. Status changes go
 * through a shared banking write, whose own dialog is rendered at the end of the card.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate, useSearchParams } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { camelCase } from "@/kit/values/camel-case";
import { vaultEventMoneyWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { formatBankingMoney } from "../../money/amounts";
import { bankingPath } from "../../requests/banking-reads";
import {
  payeesPath,
  paymentBatchesAddress,
  useEventPayees,
  type EventPayee,
  type PayeeSuggestion,
} from "../../event-payees";
import { InPaymentNote } from "../../InPaymentNote";
import { payPayeesAddress } from "../../paying/payout-batch";
import { accountEnding, usePaidRecipient } from "../../recipients/beneficiary";
import { useBankingWrite } from "../../useBankingWrite";
import { PayeeStatusBadge } from "./badges";
import { PAYEE_ROLES, PayeeDialog } from "./PayeeDialog";

const { anchors } = vaultEventMoneyWalkthrough;
const BOOKINGS = ["talentBooking", "vendorBooking"];
/**
 * Picks the label for where a payee or suggestion came from. A source that camel-cases to
 * vendorBooking gives source.vendorBooking; one outside the two bookings falls back to
 * source.manual, so an unknown source still has a label.
 */
const sourceKey = ({ source }: { source: string }) =>
  `source.${BOOKINGS.find((booking) => booking === camelCase(source)) ?? "manual"}`;
/**
 * A payee can be paid only while open and with a recipient set. The table's checkboxes, the
 * narrowed selection and the pay bar share this test, so change the rule here and not in one of
 * them.
 */
const isPayable = ({ status, beneficiaryId }: EventPayee) => status === "open" && !!beneficiaryId;

/**
 * A component of its own because it calls a hook for each payee. The column's render function is a
 * plain callback that covers payees without a recipient too, so the hook can't be called there
 * directly.
 */
function RecipientCell({ payee }: { payee: EventPayee }) {
  const { t } = useTranslation("vault", { keyPrefix: "payees.dialog" });
  const { name, bankHint } = usePaidRecipient(useOpenBrand().id, payee);
  return <NotedCell notes={accountEnding(bankHint)}>{name || t("unnamedRecipient")}</NotedCell>;
}

function usePayeeColumns(): DataTableColumn<EventPayee>[] {
  const { t } = useTranslation("vault", { keyPrefix: "payees" });
  const format = useFormat();
  return [
    {
      key: "name",
      title: t("column.payee"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      // A role missing from PAYEE_ROLES is labelled as other. The second note is the payee's own
      // note if there is one, and the source label only when the note is empty.
      render: (payee) => (
        <NotedCell
          notes={[
            t(`role.${PAYEE_ROLES.includes(payee.role) ? payee.role : "other"}`),
            payee.note || t(sourceKey(payee)),
          ]}
        >
          {payee.name}
        </NotedCell>
      ),
    },
    {
      key: "amount",
      title: t("column.amount"),
      align: "right",
      isMobileSummary: true,
      render: ({ money }) => formatBankingMoney(money),
    },
    {
      key: "recipient",
      title: t("column.recipient"),
      width: "minmax(150px, 2fr)",
      render: (payee) => (payee.beneficiaryId ? <RecipientCell payee={payee} /> : t("noRecipient")),
    },
    {
      key: "status",
      title: t("column.status"),
      width: "minmax(190px, 2fr)",
      isMobileSummary: true,
      // The line about the last update needs both a name and a time; with either missing, the
      // badge stands without it.
      render: ({ status, updatedBy: { name }, updatedAt }) => (
        <NotedCell notes={name && updatedAt && t("updatedBy", { name, date: format.day(updatedAt) })}>
          <PayeeStatusBadge state={status} />
        </NotedCell>
      ),
    },
  ];
}

/**
 * The action is used as it stands in the last part of the request path and in the toast's
 * translation key, so renaming a value affects both.
 */
type StatusChange = { action: "mark-paid-elsewhere" | "remove" | "reopen"; payee: EventPayee };

/**
 * Builds the write behind the row menu: it asks where needed, posts the change, then reports the
 * outcome. A version conflict has its own message; other failures share a general one.
 */
function usePayeeStatusChange(brandId: string, eventId: string) {
  const { t } = useTranslation("vault", { keyPrefix: "payees" });
  return useBankingWrite({
    brandId,
    // The version the user was looking at goes along, so that a change made meanwhile by someone
    // else can surface as version_conflict instead of being overwritten unnoticed.
    write: ({ action, payee }: StatusChange, attempt) =>
      apiClient.post(
        bankingPath(brandId, `${payeesPath(eventId)}/${encodeURIComponent(payee.payeeId)}/${action}`),
        { expected_version: payee.version },
        attempt,
      ),
    // Removing and marking as paid elsewhere each supply the texts for a question first. Reopening
    // returns undefined, as it has nothing to ask.
    confirm({ action, payee: { name } }) {
      if (action === "reopen") return undefined;
      return action === "remove"
        ? {
            title: t("confirm.removeTitle", { name }),
            message: t("confirm.removeBody"),
            confirmLabel: t("action.remove"),
            tone: "danger",
          }
        : {
            title: t("confirm.paidElsewhereTitle", { name }),
            message: t("confirm.paidElsewhereBody"),
            confirmLabel: t("action.markPaidElsewhere"),
          };
    },
    success: (_, { action, payee: { name } }) => t(`toast.${action}`, { name }),
    failure: { version_conflict: t("conflict"), otherwise: t("errors.action") },
  });
}

interface Props {
  brandId: string;
  eventId: string;
  /**
   * The first one becomes the currency of a payee added from scratch.
   */
  currencies: string[];
  /**
   * Tells whether the account is active; the user's own permission is checked separately in the
   * panel.
   */
  canPay: boolean;
}

export function EventPayeesPanel({ brandId, eventId, currencies, canPay }: Props) {
  const { t } = useTranslation("vault", { keyPrefix: "payees" });
  const navigate = useNavigate();
  // Paying takes both the role's permission and an active account. The hint that paying needs an
  // account, and the recipient field in the dialog, depend on canPay alone.
  const mayPay = useMay("brand.moveMoney") && canPay;
  const payees = useEventPayees(brandId, eventId);
  // Both lists are empty until the read has data, so the lookups and filters below need no check
  // of their own.
  const { items = [], suggestions = [] } = payees.data ?? {};
  const columns = usePayeeColumns();
  const change = usePayeeStatusChange(brandId, eventId);
  // Undefined means closed and an empty object means a blank new payee, so test for presence, not
  // for content. A payee opens for editing, a suggestion as a prefilled addition.
  const [editing, setEditing] = useState<{ payee?: EventPayee; suggestion?: PayeeSuggestion }>();
  // Raw ids, which may include payees that can't be paid. A payee just added is ticked here even
  // without a recipient, and counts as selected once the list shows it open with one.
  const [ticked, setTicked] = useState<ReadonlySet<string>>(new Set());

  // Whoever comes to pay one thing that the event owes finds it ready to add.
  const [params, setParams] = useSearchParams();
  // The owed parameter holds a suggestion's id. With no parameter, or an id that isn't among the
  // suggestions, nothing opens by itself.
  const asked = params.get("owed");
  const suggested = suggestions.find(({ suggestionId }) => suggestionId === asked);
  // What the user opened by hand wins over the suggestion from the address.
  const opened = editing ?? (suggested && { suggestion: suggested });
  const intro = useRef<HTMLParagraphElement>(null);
  // True once the payees have loaded for an address with the parameter, whether or not its
  // suggestion is still listed.
  const isFound = !!asked && payees.isSuccess;
  // Waits for the load, then brings the panel's intro into view. Depending on the flag alone keeps
  // a later refetch from scrolling the page again.
  useEffect(() => {
    if (isFound) void intro.current?.scrollIntoView({ block: "center" });
  }, [isFound]);
  // Clearing the state isn't enough: while the parameter stays, the suggestion would open the
  // dialog again at once. Replacing the history entry keeps Back from returning to the address
  // that opens it, and the scroll position is left alone. The empty object drops all the query
  // parameters.
  function close(): void {
    setEditing(undefined);
    if (asked) setParams({}, { replace: true, preventScrollReset: true });
  }
  // With A, B and C ticked, and B now in payment and C gone from the list, only A remains. The ids
  // follow the order of the list, not the order of ticking.
  const selected = items.filter((payee) => isPayable(payee) && ticked.has(payee.payeeId)).map(({ payeeId }) => payeeId);

  function payeeRowActions(payee: EventPayee): Actions {
    // Takes the label's key and the action separately because they are spelled differently:
    // markPaidElsewhere for the text, mark-paid-elsewhere for the request.
    const entry = (key: string, action: StatusChange["action"]) => ({
      label: t(`action.${key}`),
      onClick: () => change.start({ action, payee }),
    });
    // Paid elsewhere and a failed payment can only be reopened. Open payees get the full menu, and
    // any other status, such as in_payment, gets none.
    if (payee.status === "paid_elsewhere" || payee.status === "payment_failed") return [entry("reopen", "reopen")];
    if (payee.status !== "open") return [];
    return [
      { label: t("action.edit"), onClick: () => setEditing({ payee }) },
      entry("markPaidElsewhere", "mark-paid-elsewhere"),
      { ...entry("remove", "remove"), variant: "danger" },
    ];
  }

  return (
    <Card
      title={t("title")}
      data-walkthrough={anchors.payees}
      contentClassName="tw:flex tw:flex-col tw:gap-4 tw:text-sm"
      rightAction={
        <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setEditing({})}>
          {t("add")}
        </Button>
      }
    >
      <p ref={intro} className="tw:text-ink-soft">
        {t("intro")}
      </p>
      <LoadState
        of={payees}
        failedTitle={t("errors.loadTitle")}
        isEmpty={() => items.length === 0}
        empty={<EmptyState iconName="people" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <>
            <DataTable
              aria-label={t("title")}
              data={items}
              columns={columns}
              getRowId={({ payeeId }) => payeeId}
              rowMenu={payeeRowActions}
              selection={
                mayPay
                  ? {
                      selectedIds: new Set(selected),
                      onChange: setTicked,
                      isSelectable: isPayable,
                      labelOf: ({ name }) => t("selectPayee", { name }),
                    }
                  : undefined
              }
            />
            {items.some(({ status }) => status === "in_payment") && (
              <InPaymentNote cancelAt={paymentBatchesAddress(brandId)} />
            )}
            {!canPay && <p className="tw:text-ink-soft">{t("payNeedsAccount")}</p>}
            {mayPay && items.some(isPayable) && (
              <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
                <span aria-live="polite" className="tw:text-ink-soft">
                  {selected.length ? t("selectedCount", { count: selected.length }) : t("selectHint")}
                </span>
                <Button
                  disabled={!selected.length}
                  onClick={() => void navigate(payPayeesAddress(brandId, eventId, selected))}
                >
                  {t("paySelected")}
                </Button>
              </div>
            )}
          </>
        )}
      </LoadState>
      {suggestions.length > 0 && (
        <section
          data-walkthrough={anchors.suggestions}
          className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-4"
        >
          <h3 className="tw:text-sm tw:font-semibold">{t("suggestions.title")}</h3>
          {suggestions.map((suggestion) => {
            // A suggestion that needs a final amount wraps its source label in a sentence saying
            // so; otherwise the source is shown by itself. The button's spoken label adds the name
            // and note, since its visible text is the same on each row.
            const { suggestionId, name, note, money, needsFinalAmount } = suggestion;
            const source = t(sourceKey(suggestion));
            return (
              <div key={suggestionId} className="tw:flex tw:items-center tw:gap-4">
                <NotedCell notes={[note, needsFinalAmount ? t("suggestions.needsFinalAmount", { source }) : source]}>
                  {name}
                </NotedCell>
                <span className="tw:ml-auto tw:tabular-nums">{formatBankingMoney(money)}</span>
                <Button
                  size="sm"
                  variant="tertiary"
                  className="tw:shrink-0"
                  aria-label={t("suggestions.addNamed", { name: [name, note].filter(Boolean).join(", ") })}
                  onClick={() => setEditing({ suggestion })}
                >
                  {t("suggestions.add")}
                </Button>
              </div>
            );
          })}
        </section>
      )}
      {opened && (
        <PayeeDialog
          {...{ brandId, eventId, currencies }}
          {...opened}
          hasRecipients={canPay}
          onAdded={({ payeeId }) => setTicked(new Set([...ticked, payeeId]))}
          onClose={close}
        />
      )}
      {change.dialog}
    </Card>
  );
}
