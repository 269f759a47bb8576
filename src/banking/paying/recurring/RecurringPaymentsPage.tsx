/*
 * Lists a brand's recurring payments and lets people approve, decline, pause, resume or stop them.
 * The status of a payment, the user's rights and the days still left decide which actions a row
 * offers. A chosen action goes through one shared `change`, which may ask a question first and
 * then sends it. While a payment is being set up or a change of it is pending, the list polls
 * until that settles. Days are compared with one `today`, taken when the page opens.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { vaultRecurringPaymentsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { asDayText } from "@/kit/date-picker/date-values";
import { fullStop, sentences } from "@/kit/values/sentences";
import { formatBankingMoney } from "../../money/amounts";
import { accountEnding, usePaidRecipient } from "../../recipients/beneficiary";
import { useBankingWrite } from "../../useBankingWrite";
import { useCreateRequest } from "../../requests/useCreateRequest";
import { usePaymentSettings } from "../payment-settings";
import { formatBatchDate, recipientLabel } from "../payment-rules";
import { RecurringStatusBadge } from "../status-badges";
import { useClientTransferAccess } from "../transfer-access";
import { changeRecurringPayment, recurringFailureText, recurringPaymentsQuery } from "./recurring-payment";
import { nextDayFrom, recurringScheduleLabel } from "./recurring-payment";
import type { RecurringAction, RecurringChange, RecurringPayment } from "./recurring-payment";
import { RecurringPaymentDialog } from "./RecurringPaymentDialog";

/**
 * Three seconds between reads, used just while a row is unsettled.
 */
const POLL_MS = 3000;
/**
 * The last parts of the toast keys. An action added to RecurringAction needs an entry here, as the
 * success text looks it up without a fallback.
 */
const TOASTS = { approve: "approved", decline: "declined", pause: "paused", resume: "resumed", stop: "stopped" };
/**
 * Pausing has no entry and so asks nothing. Resuming has one, but `confirm` uses it just for a
 * one-off payment that is due.
 */
const QUESTIONS: Partial<Record<RecurringAction, string>> = {
  approve: "confirmApprove",
  decline: "confirmDecline",
  resume: "confirmResume",
  stop: "confirmStop",
};
/**
 * What a status allows before rights and dates are looked at. A status without an entry offers
 * nothing.
 */
const OFFERED: Record<string, RecurringAction[] | undefined> = {
  awaitingApproval: ["approve", "decline"],
  settingUp: ["stop"],
  active: ["pause", "stop"],
  paused: ["resume", "stop"],
};

const nameOf = ({ recipient }: RecurringPayment) => recipientLabel(recipient.name);

/**
 * A component of its own because usePaidRecipient is a hook, which has to be called once per row
 * and not inside a column's render function.
 */
function RecipientCell({ payment }: { payment: RecurringPayment }) {
  const { bankHint } = usePaidRecipient(useOpenBrand().id, payment);
  return (
    <NotedCell isStacked notes={[accountEnding(bankHint), payment.reference]}>
      {nameOf(payment)}
    </NotedCell>
  );
}

/** Two recipients may have the same name. */
function PaidAccount({ payment }: { payment: RecurringPayment }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "builder" });
  const { bankHint: hint } = usePaidRecipient(useOpenBrand().id, payment);
  // Without a hint the empty value itself is returned, and React shows nothing.
  return hint && <p>{t("bankHint", { hint }) + fullStop()}</p>;
}

/**
 * Joins the request, its question and its messages for the five actions. The page holds one
 * instance, so its pending input tells which row is busy.
 */
function useChangeRecurringPayment(brandId: string, today: Date) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "recurring" });
  return useBankingWrite({
    brandId,
    write: (change: RecurringChange, attempt) => changeRecurringPayment(brandId, change, attempt),
    // Approving is what sets the payment up, so it is summed up as that; the other actions count
    // as changes. A payment without an amount gives an empty list.
    summary: ({ payment, action }) => ({
      kind: action === "approve" ? "setUpRecurringPayment" : "changeRecurringPayment",
      payeeName: nameOf(payment),
      amounts: payment.amount ? [payment.amount] : [],
    }),
    confirm({ payment, action }) {
      const texts = QUESTIONS[action];
      const isOnce = payment.every === "once";
      // A one-off payment whose day is today or has passed goes out at once when it is approved or
      // resumed. With today at 2027-03-10, a startsOn of "2027-03-08" counts and "2027-03-12"
      // doesn't.
      const isPaidToday = isOnce && payment.startsOn <= asDayText(today);
      // No question for pausing, for trying a pending action again, or for resuming, unless
      // resuming would pay a one-off right away.
      if (!texts || payment.pendingAction || (action === "resume" && !isPaidToday)) return undefined;
      // A repeating payment may wait for approval past its first day. With startsOn "2027-03-01"
      // and today 2027-03-10 the message adds the next day it can pay on; a start today isn't
      // late.
      const isLate = action === "approve" && !isOnce && payment.startsOn < asDayText(today);
      const paid = { name: nameOf(payment), amount: formatBankingMoney(payment.amount) };
      // Approving a one-off that is due borrows the body text of resuming, but keeps its own title
      // and button. Declining and stopping get the danger tone and a "keep" label, while approving
      // and resuming show the account that gets the money.
      return {
        title: t(`${texts}.title`),
        message: sentences(
          t(`${action === "approve" && isPaidToday ? "confirmResume" : texts}.body`, paid),
          isLate && t("confirmApprove.late", { date: formatBatchDate(nextDayFrom(today, payment)) }),
        ),
        confirmLabel: t(`${texts}.confirm`),
        ...(action === "decline" || action === "stop"
          ? { cancelLabel: t(`${texts}.keep`), tone: "danger" as const }
          : { details: <PaidAccount payment={payment} /> }),
      };
    },
    success: (_, { action }) => t(`toast.${TOASTS[action]}`),
    failure: (failure, { payment }) =>
      recurringFailureText(failure, payment.amount?.currency) ?? t("errors.actionFailed"),
  });
}

export function RecurringPaymentsPage() {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "recurring" });
  const navigate = useNavigate();
  const brandId = useOpenBrand().id;
  const { user } = useFrameNavigation().viewer;
  const mayManage = useMay("brand.moveMoney");
  const arePaused = useClientTransferAccess(brandId).data?.paused;
  // Until the settings are loaded, or if they can't be, a second person is taken to be required.
  // Users then can't approve what they set up themselves.
  const needsSecondPerson = usePaymentSettings(brandId).data?.approval.required ?? true;
  const [isCreating, setCreating] = useCreateRequest();
  const payments = usePagedList(recurringPaymentsQuery(brandId), {
    pageSize: 25,
    // Gives 3000 while at least one row is being set up or has a pending action, and otherwise
    // false, which stops the polling.
    refetchInterval: (_, rows) => rows.some((row) => row.status === "settingUp" || row.pendingAction) && POLL_MS,
  });
  // Kept in state so that the rows, the questions and the late check agree on the day during the
  // whole visit.
  const [today] = useState(() => new Date());
  const change = useChangeRecurringPayment(brandId, today);
  useWalkthrough(vaultRecurringPaymentsWalkthrough);

  /** Whether it waits for somebody, but can't pay any more. */
  const isTooLate = (payment: RecurringPayment) =>
    ["awaitingApproval", "paused"].includes(payment.status) && !nextDayFrom(today, payment);
  /** Why this user can't approve it. */
  const obstacleOf = ({ createdBy }: RecurringPayment) =>
    (needsSecondPerson && createdBy.id === user.id && "youSetItUp") ||
    (arePaused && "paymentsPaused") ||
    (!mayManage && "forApprover");

  function actionsOf(payment: RecurringPayment) {
    const { pendingAction, status } = payment;
    // A pending action pushes the others aside: it can just be tried again. Otherwise the status
    // decides, and the filter takes away what this user or the calendar rules out. Someone who set
    // up a payment that needs a second person is left with "decline"; a paused payment with no day
    // left keeps "stop" but loses "resume".
    const offered = (pendingAction ? [pendingAction] : (OFFERED[status] ?? [])).filter(
      (action) =>
        mayManage &&
        (action !== "approve" || !obstacleOf(payment)) &&
        (!["approve", "resume"].includes(action) || !isTooLate(payment)),
    );
    // The same entries serve the buttons beside the status and the row's menu, so both follow the
    // same rules.
    return offered.map((action) => ({
      label: t(`action.${pendingAction ? "tryAgain" : action}`),
      variant: action === "stop" || action === "decline" ? ("danger" as const) : undefined,
      disabled: change.pendingInput?.payment.id === payment.id,
      // The question, if there is one, comes from `confirm` in useChangeRecurringPayment.
      onClick: () => change.start({ payment, action }),
    }));
  }

  /** What waits for somebody is offered beside its status, and the rest in the row's menu. */
  const isWaiting = ({ status, pendingAction }: RecurringPayment) => status === "awaitingApproval" || !!pendingAction;

  // Built anew on each render, because the cells depend on the rights, the settings and the
  // pending change.
  const columns: DataTableColumn<RecurringPayment>[] = [
    {
      key: "recipient",
      title: t("column.recipient"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      render: (payment) => <RecipientCell payment={payment} />,
    },
    {
      key: "amount",
      title: t("column.amount"),
      isMobileSummary: true,
      render: ({ amount }) => formatBankingMoney(amount),
    },
    {
      key: "every",
      title: t("column.every"),
      width: "minmax(190px, 2fr)",
      isMobileSummary: true,
      render(payment) {
        // The key picks the sentence for the rhythm and the values fill it in.
        const { key, values } = recurringScheduleLabel(payment);
        const { endsOn, createdBy, approvedBy } = payment;
        // Whoever approves it must see when it begins.
        const nextOn = payment.nextOn || (payment.status === "awaitingApproval" && nextDayFrom(today, payment));
        // The notes that don't apply are falsy. The day worked out by nextDayFrom stands in for a
        // missing nextOn just while approval is awaited, so a paused payment isn't given a day
        // that it won't keep.
        return (
          <NotedCell
            isStacked
            notes={[
              nextOn && t("nextOn", { date: formatBatchDate(nextOn) }),
              endsOn && t("until", { date: formatBatchDate(endsOn) }),
              createdBy.name && t("setUpBy", { name: createdBy.name }),
              approvedBy.name && t("approvedBy", { name: approvedBy.name }),
            ]}
          >
            {t(`every.${key}`, values)}
          </NotedCell>
        );
      },
    },
    {
      key: "status",
      title: t("column.status"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      disableRowExpand: true,
      // Being too late goes before any other reason for waiting, since approval can't help then.
      // If nothing keeps this user from approving, the note falls back to "forApprover". Expanding
      // the row is switched off for this column, which holds buttons.
      render: (payment) => (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <NotedCell
            isStacked
            notes={[
              payment.pendingAction && t("pending.confirming"),
              isTooLate(payment)
                ? t("waiting.tooLate")
                : payment.status === "awaitingApproval" && t(`waiting.${obstacleOf(payment) || "forApprover"}`),
              payment.lastFailedOn && t("failedOn", { date: formatBatchDate(payment.lastFailedOn) }),
            ]}
          >
            <RecurringStatusBadge status={payment.status} />
          </NotedCell>
          {isWaiting(payment) && (
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {actionsOf(payment).map(({ label, disabled, onClick }) => (
                <Button
                  key={label}
                  variant="tertiary"
                  size="xs"
                  data-confirms={!!payment.pendingAction || undefined}
                  aria-label={t("actionFor", { action: label, name: nameOf(payment) })}
                  {...{ disabled, onClick }}
                >
                  {label}
                </Button>
              ))}
            </div>
          )}
        </div>
      ),
    },
  ];

  // The dialog needs the right as well as the request to create, so a request from a user who may
  // not move money opens nothing. A waiting row has an empty menu because its actions already
  // stand beside the status.
  return (
    <DashboardSectionShell
      title={t("pageTitle")}
      subtitle={t("pageSubtitle")}
      secondaryActions={[
        { label: t("backToBatches"), onClick: () => void navigate(`/brand/${brandId}/banking/payment-batches`) },
      ]}
      actions={
        mayManage && (
          <Button
            startIcon={<Icon name="plus" />}
            data-walkthrough="vault-recurring-create"
            onClick={() => setCreating(true)}
          >
            {t("create")}
          </Button>
        )
      }
    >
      {!mayManage && <Callout iconName="info">{t("readOnly")}</Callout>}
      <div data-walkthrough="vault-recurring-list">
        <LoadState
          of={payments}
          failedTitle={t("errorTitle")}
          isEmpty={() => payments.isEmpty}
          empty={<EmptyState iconName="resend" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable
              {...payments.table}
              aria-label={t("listTitle")}
              columns={columns}
              rowMenu={(payment) => (isWaiting(payment) ? [] : actionsOf(payment))}
            />
          )}
        </LoadState>
      </div>
      {isCreating && mayManage && <RecurringPaymentDialog brandId={brandId} onClose={() => setCreating(false)} />}
      {change.dialog}
    </DashboardSectionShell>
  );
}
