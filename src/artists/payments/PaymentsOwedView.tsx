/*
 * Lists what an event owes, with totals for each currency, and opens the dialogs that record,
 * reverse or remove something. Payments and orders are two separate queries that meet in the rows,
 * where an item of the kind "purchase_order" is matched to its order by id. A row only reports
 * what was pressed; this view remembers it in `opened` and renders the dialog that fits. The
 * chosen filter lives in the address, so a link can lead straight to either list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { paymentBatchesAddress, payOwedAddress } from "@/banking/event-payees";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import type { ContractsViewProps } from "../contracts/ContractsSection";
import { paymentsDueQuery } from "../payments-due";
import { useContractsLabels } from "../useContractsLabels";
import { AddCostDialog } from "./AddCostDialog";
import { MarkPaidDialog } from "./MarkPaidDialog";
import { ordersQuery } from "./orders";
import { PaymentRow } from "./PaymentRow";
import { usePaymentActions } from "./usePaymentActions";

/**
 * One value for all dialogs, so no two can be open together. It holds a key or an id and not the
 * item, so that the dialog doesn't work with an outdated copy after a refetch.
 */
type Opened = { dialog: "pay"; key: string } | { dialog: "reverse" | "remove"; id: string } | { dialog: "cost" };

/** Everything that the event still has to pay, and what it has paid. */
export function PaymentsOwedView({ eventId, brandId, canEdit, context }: ContractsViewProps) {
  const { t, money } = useContractsLabels();
  const payments = useQuery(paymentsDueQuery(eventId));
  // `LoadState` waits for the payments only. Rows therefore appear before the orders are there,
  // and their warnings about invoices and goods follow once this query has data.
  const orders = useQuery(ordersQuery(eventId));
  const { reverse, voidCost } = usePaymentActions(eventId);
  // Undefined while no dialog is open; closing one unmounts it, along with whatever was typed.
  const [opened, setOpened] = useState<Opened>();
  const close = () => setOpened(undefined);
  // Built while rendering because the labels are translated. The values are what the address
  // carries and what the filter below compares.
  const filters = ["owed", "all"].map((value) => ({ value, label: t(`payments.filters.${value}`) }));
  // Kept under "show" in the address, as in `?view=payments&show=all`. Without a choice there, the
  // list starts with what is still owed.
  const [filter = "owed", setFilter] = useAddressTab(filters, undefined, "show");
  // Includes `brandId` because both banking addresses are built from it; without a brand, a row
  // gets neither the link to pay nor the one to cancel.
  const canPay = context.vaultAvailable && context.viewer.canUseVault && !!brandId;
  // Undefined until the payments have loaded. Under "owed", an item with 0 outstanding drops out,
  // so a row disappears as soon as its last payment is recorded and the list is fetched again.
  const items = payments.data?.items.filter(({ outstandingCents }) => filter === "all" || outstandingCents > 0);
  // Searches the whole list and not `items`: an item that gets settled while its dialog is open
  // leaves the filtered list, and the dialog would vanish with it. If the key is gone altogether,
  // no dialog is shown.
  const paying = opened?.dialog === "pay" && payments.data?.items.find(({ key }) => key === opened.key);

  // The totals come with the payments and don't follow the filter. Each currency has its own
  // block, as amounts in different currencies can't be added up; its second line shows what is
  // overdue, or what was paid where nothing is overdue.
  return (
    <DashboardSectionShell
      secondaryActions={[
        canEdit && { label: t("payments.addCost"), startIcon: "plus", onClick: () => setOpened({ dialog: "cost" }) },
      ]}
    >
      <EventOffNotice />
      <TabsGroup
        aria-label={t("payments.filters.label")}
        data-walkthrough="em-contracts-payments"
        tabs={filters}
        selectedValue={filter}
        onChange={setFilter}
      />
      <LoadState of={payments}>
        {({ totals }) => (
          <>
            {totals.length > 0 && (
              <SurfaceCard className="tw:flex tw:flex-wrap tw:gap-x-12 tw:gap-y-4">
                {totals.map(({ currency, outstandingCents, overdueCents, paidCents }) => (
                  <div key={currency}>
                    <div className="tw:text-xl tw:font-semibold tw:tabular-nums">
                      {t("payments.stillOwed", { amount: money(outstandingCents, currency) })}
                    </div>
                    <div className={overdueCents > 0 ? "tw:text-danger" : "tw:text-ink-soft"}>
                      {overdueCents > 0
                        ? t("payments.overdueAmount", { amount: money(overdueCents, currency) })
                        : t("payments.paidAmount", { amount: money(paidCents, currency) })}
                    </div>
                  </div>
                ))}
              </SurfaceCard>
            )}
            {items?.length ? (
              <SurfaceCard className="tw:divide-y tw:divide-line tw:p-0 tw:md:p-0">
                {items.map((item) => (
                  <PaymentRow
                    key={item.key}
                    {...{ item, canEdit }}
                    order={
                      item.payableKind === "purchase_order"
                        ? orders.data?.find(({ id }) => id === item.payableId)
                        : undefined
                    }
                    payAt={canPay ? payOwedAddress(brandId, eventId, item.key) : undefined}
                    cancelAt={canPay ? paymentBatchesAddress(brandId) : undefined}
                    onMarkPaid={() => setOpened({ dialog: "pay", key: item.key })}
                    onReverse={(id) => setOpened({ dialog: "reverse", id })}
                    onRemove={(id) => setOpened({ dialog: "remove", id })}
                  />
                ))}
              </SurfaceCard>
            ) : (
              <EmptyState
                iconName="payments"
                title={t(filter === "all" ? "payments.emptyAllTitle" : "payments.emptyTitle")}
                description={t("payments.emptyBody")}
              />
            )}
          </>
        )}
      </LoadState>
      {paying && <MarkPaidDialog key={paying.key} {...{ eventId }} item={paying} onClose={close} />}
      {opened?.dialog === "cost" && <AddCostDialog {...{ eventId }} currency={context.currency} onClose={close} />}
      {opened?.dialog === "reverse" && (
        <ReasonDialog
          title={t("payments.reverseTitle")}
          body={t("payments.reverseBody")}
          id="contracts-reason"
          label={t("payments.reverseReason")}
          confirmLabel={t("payments.reverseConfirm")}
          cancelLabel={t("actions.back")}
          onConfirm={(reason) => reverse({ paymentId: opened.id, reason })}
          onClose={close}
        />
      )}
      {opened?.dialog === "remove" && (
        <ReasonDialog
          title={t("payments.removeTitle")}
          body={t("payments.removeBody")}
          id="contracts-reason"
          label={t("payments.removeReason")}
          confirmLabel={t("payments.removeConfirm")}
          cancelLabel={t("actions.back")}
          onConfirm={(reason) => voidCost({ costId: opened.id, reason })}
          onClose={close}
        />
      )}
    </DashboardSectionShell>
  );
}
