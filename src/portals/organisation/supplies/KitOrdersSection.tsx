/*
 * Shows what the organisation has ordered from the event, with a way to order more and to cancel
 * what may still be cancelled. An order's own canCancel decides when it is given, be it true or
 * false; only when it is missing do the order's state and its first day count. An order needed
 * from today can then no longer be cancelled, while one needed from tomorrow can. A closed page
 * hides both ordering and cancelling but keeps the list.
 */
import { useState, type ReactNode } from "react";
import { dayNow } from "@/artists/event-clock";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { canCancelOrder, progressOf } from "@/site/equipment";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { laterDialog } from "../../later-dialog";
import type { OrganisationSectionProps } from "../sections";
import type { KitOrdersData, KitOrderSent } from "./kit-orders";
import { useOrganisationKitOrderActions } from "./useOrganisationKitOrderActions";

/**
 * Imported on its own, apart from the list, as not everybody who reads the orders places one.
 */
const KitOrderDialog = laterDialog(async () => (await import("./KitOrderDialog")).KitOrderDialog);

/** From the day on which it is needed, the order stands, and with it what is owed for it. */
const canTeamCancel = (order: KitOrderSent) =>
  order.canCancel ?? (canCancelOrder(order) && (!order.neededFrom || dayNow() < order.neededFrom));

/** What the organisation borrows or buys from the event. */
export function KitOrdersSection({ token, data, closed }: OrganisationSectionProps<KitOrdersData>) {
  const { t } = useEquipmentLabels();
  // Cancel covers the whole list: its pendingInput is the order being cancelled, so the id is
  // compared to show the loading state on that row's button alone. Its dialog is rendered once,
  // below the list.
  const { order, cancel } = useOrganisationKitOrderActions(token);
  const [isOrdering, setOrdering] = useState(false);
  const { items, orders } = data;
  // With nothing on offer the button is gone, and an empty list says so; orders sent earlier are
  // still shown.
  const canOrder = !closed && items.length > 0;
  return (
    <Card title={t("page.title")} subtitle={t("page.intro")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {orders.length > 0 ? (
        <RecordList>
          {orders.map((sent) => (
            <OrderRow key={sent.id} order={sent}>
              {!closed && canTeamCancel(sent) && (
                <Button
                  size="sm"
                  variant="tertiary"
                  aria-label={labelled(t("cancel.confirm"), sent.number)}
                  isLoading={cancel.pendingInput?.id === sent.id}
                  onClick={() => cancel.start(sent)}
                >
                  {t("cancel.confirm")}
                </Button>
              )}
            </OrderRow>
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t(canOrder ? "page.none" : "page.notOffered")}</p>
      )}
      {canOrder && (
        <Button
          variant="tertiary"
          fitContent
          startIcon={<Icon name="plus" size={14} />}
          onClick={() => setOrdering(true)}
        >
          {t("page.order")}
        </Button>
      )}
      <KitOrderDialog isOpen={isOrdering} items={items} order={order} onClose={() => setOrdering(false)} />
      {cancel.dialog}
    </Card>
  );
}

/**
 * Shows one order with its lines, its terms and a reason if there is one. The cancel button comes
 * in as children, so the rule for who may cancel stays with the section.
 */
function OrderRow({ order, children }: { order: KitOrderSent; children: ReactNode }) {
  const { t, format, days, invoiceLabel } = useEquipmentLabels();
  // Several of these can be missing, and the second note joins just those that are there. A total
  // of 0 counts as missing too, so an order that costs nothing shows no price. With a place and an
  // invoice but no days or total, the note is the place, " · " and the invoice's label.
  const { number, lines, totalCents, currency, invoice, neededFrom, neededUntil, deliveryLocation, reason } = order;
  return (
    <RecordRow
      isStacked
      title={t("orders.number", { number })}
      notes={[
        lines.map(({ itemName: item, quantity: count }) => t("page.line", { count, item })).join(comma()),
        [
          days(neededFrom, neededUntil),
          deliveryLocation,
          !!totalCents && format.money(totalCents, currency),
          invoice && invoiceLabel(invoice.status),
        ]
          .filter(Boolean)
          .join(" · "),
        reason && t("page.reason", { reason }),
      ]}
    >
      <StatusBadge
        size="small"
        status={progressOf(order)}
        texts="eventEquipment:progress"
        exceptions={{ approved: "orin", returned: "silver" }}
      />
      {children}
    </RecordRow>
  );
}
