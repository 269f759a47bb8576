import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { laterDialog } from "../../later-dialog";
import type { OrganisationSectionProps } from "../sections";
import type { KitOrdersData, KitOrderSent } from "./kit-orders";
import { useOrganisationKitOrderActions } from "./useOrganisationKitOrderActions";

const KitOrderDialog = laterDialog(async () => (await import("./KitOrderDialog")).KitOrderDialog);

/** What the organisation borrows or buys from the event. */
export function KitOrdersSection({ token, data, closed }: OrganisationSectionProps<KitOrdersData>) {
  const { t } = useEquipmentLabels();
  const { order, cancel } = useOrganisationKitOrderActions(token);
  const [isOrdering, setOrdering] = useState(false);
  const { items, orders } = data;
  const canOrder = !closed && items.length > 0;
  return (
    <Card title={t("page.title")} subtitle={t("page.intro")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {orders.length > 0 ? (
        <ul className="tw:divide-y tw:divide-line tw:border-y tw:border-line">
          {orders.map((sent) => (
            <li key={sent.id} className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-3 tw:py-3">
              <OrderLines order={sent} />
              {!closed && sent.canCancel && (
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
            </li>
          ))}
        </ul>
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

function OrderLines({ order }: { order: KitOrderSent }) {
  const { t, format, days, invoiceLabel } = useEquipmentLabels();
  const { number, progress, lines, totalCents, currency, invoice, neededFrom, neededUntil, deliveryLocation, reason } =
    order;
  return (
    <div className="tw:flex tw:min-w-48 tw:flex-1 tw:flex-col tw:gap-1 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
      <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-base tw:font-medium tw:text-ink">
        {t("orders.number", { number })}
        <StatusBadge
          size="small"
          status={progress}
          texts="eventEquipment:progress"
          exceptions={{ approved: "orin", returned: "silver" }}
        />
      </p>
      <p>{lines.map(({ itemName: item, quantity: count }) => t("page.line", { count, item })).join(comma())}</p>
      <p className="tw:empty:hidden">
        {[
          days(neededFrom, neededUntil),
          deliveryLocation,
          !!totalCents && format.money(totalCents, currency),
          invoice && invoiceLabel(invoice.status),
        ]
          .filter(Boolean)
          .join(" · ")}
      </p>
      {reason && <p>{t("page.reason", { reason })}</p>}
    </div>
  );
}
