/*
 * Shows one equipment order in a drawer, with its progress, details, lines and history, and the
 * steps that can be taken now. What the order allows comes from equipmentOrderActions; invoice
 * steps also depend on a charge and on the event not being cancelled. The allowed steps become
 * footer buttons. Approving, declining, cancelling and taking back first open a dialog, while
 * handing out and the invoice steps act at once, with a question in between only if the order
 * turns out to be unpaid.
 */
import { useState } from "react";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { CheckboxField } from "@/kit/form/fields";
import { Part } from "@/kit/layout/Part";
import { sentences } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import { equipmentOrderActions, progressOf, type EquipmentOrder } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { useEquipmentOrderActions } from "./useEquipmentOrderActions";
import { TakeBackDialog } from "./TakeBackDialog";

interface OrderDrawerProps {
  order: EquipmentOrder;
  /**
   * Hides the whole footer when false; the order itself can still be read.
   */
  mayEdit: boolean;
  onClose: () => void;
}

/** An outside team's order, with what can be done about it now. */
export function OrderDrawer({ order, mayEdit, onClose }: OrderDrawerProps) {
  const { t, format, days, dateTime, invoiceLabel, historyLabel, actorLabel, kindLabel } = useEquipmentLabels();
  const does = useEquipmentOrderActions(useWorkspace().eventId);
  // Says which steps the order's present state allows, whoever is looking. Whether this person may
  // take them is left to mayEdit.
  const can = equipmentOrderActions(order);
  // Names the dialog that is open, if any. "decline" and "cancel" are also used as keys for the
  // texts and for the action to call, so they must stay the same in all three places.
  const [asking, setAsking] = useState<"approve" | "decline" | "cancel" | "takeBack">();
  const { confirm, dialog } = useConfirm();
  const { status, organisation, invoice, totalCents, currency, lines, history } = order;
  const event = useOpenEvent();
  // A total of 0 counts as free, just like a missing one: no total row and no invoice steps.
  const isCharged = !!totalCents;
  // Once the event is cancelled nothing more is invoiced from here, though the total stays
  // visible. The approval dialog follows the same rule: its invoice box is shown, and ticked
  // beforehand, only for a billed order without an invoice. Otherwise the hidden box submits
  // false.
  const isBilled = isCharged && !isEventCancelled(event);
  const [mayRaiseInvoice, maySendInvoice] = [isBilled && can.raiseInvoice, isBilled && can.sendInvoice];
  const stopAsking = () => setAsking(undefined);

  // Tries without confirmation first, so the question comes up only when it's needed. Outcome
  // "unpaid" leads to the question, and a yes repeats the call with confirmUnpaid set. With any
  // other outcome the first call was enough, and a no leaves the order as it is.
  async function handOut(): Promise<void> {
    const outcome = await does.handOut({ order, confirmUnpaid: false });
    if (outcome !== "unpaid") return;
    const question = {
      title: t("handOut.unpaidTitle"),
      message: t("handOut.unpaidBody"),
      confirmLabel: t("orders.handOut"),
    };
    if (await confirm(question)) await does.handOut({ order, confirmUnpaid: true });
  }

  // The const keeps the type at exactly "primary" instead of any string, so that it still fits the
  // button's variant when spread.
  const isMain = { variant: "primary" } as const;
  // Listed from most to least important, with steps that don't apply filtered out at the end. The
  // footer draws them in reverse, so the first one here comes last there. Take-back is the main
  // button only when there is nothing left to hand out; with both possible, hand-out keeps that
  // place. Labels serve as React keys and must differ from each other.
  const steps = [
    can.approve && { ...isMain, label: t("approve.confirm"), onClick: () => setAsking("approve") },
    can.handOut && {
      ...isMain,
      label: t("orders.handOut"),
      // The click handler can't wait for the promise, so a failure is caught here to keep it from
      // becoming an unhandled rejection.
      onClick: () => void handOut().catch(() => {}),
      isLoading: does.handOut.isPending,
    },
    can.takeBack && { ...(!can.handOut && isMain), label: t("orders.takeBack"), onClick: () => setAsking("takeBack") },
    mayRaiseInvoice && {
      label: t("invoice.raise"),
      // Raises the invoice without sending it; sending is a separate step with its own button.
      onClick: () => does.raiseInvoice.start({ orderId: order.id, send: false }),
      isLoading: does.raiseInvoice.isPending,
    },
    maySendInvoice && {
      label: t("invoice.send"),
      onClick: () => does.sendInvoice.start(order.id),
      isLoading: does.sendInvoice.isPending,
    },
    can.decline && { label: t("decline.confirm"), onClick: () => setAsking("decline") },
    can.cancel && { label: t("cancel.confirm"), onClick: () => setAsking("cancel") },
  ].filter((step) => !!step);

  // Each line shows its price times quantity, so 4 at 250 cents come to 1000, followed by what is
  // still out. With neither to show, it reads as free. The history is turned round on a copy, as
  // reversing it in place would change the order's own array. Footer buttons start out tertiary,
  // and a step's own variant comes later in the props and wins.
  return (
    <Drawer
      open
      isBodyTabStop
      title={t("orders.number", { number: order.number })}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit &&
        steps.length > 0 &&
        steps.toReversed().map(({ label, ...step }) => (
          <Button key={label} variant="tertiary" data-confirms {...step}>
            {label}
          </Button>
        ))
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={progressOf(order)} texts="eventEquipment:progress" exceptions={{ returned: "success" }} />
        {invoice && <StatusBadge status={invoice.status} text={invoiceLabel(invoice.status)} />}
        {order.approval?.status === "pending" && <Badge variant="pending" text={t("orders.waitsForApprover")} />}
      </div>
      <DefinitionList>
        <DefinitionItem label={t("newOrder.team")}>
          {[organisation.name, kindLabel(organisation.kind)].filter(Boolean).join(" · ")}
        </DefinitionItem>
        <DefinitionItem label={t("drawer.dates")}>
          {days(order.neededFrom, order.neededUntil) || undefined}
        </DefinitionItem>
        <DefinitionItem label={t("newOrder.place")}>{order.deliveryLocation ?? undefined}</DefinitionItem>
        <DefinitionItem label={t("takeBack.note")}>{order.note ?? undefined}</DefinitionItem>
      </DefinitionList>
      <Part title={t("drawer.items")}>
        <DefinitionList layout="rows">
          {lines.map(({ id, itemName, quantity, priceCents, stillOut }) => (
            <DefinitionItem key={id} label={`${format.number(quantity)} × ${itemName}`}>
              {[
                !!priceCents && format.money(priceCents * quantity, currency),
                stillOut > 0 && t("takeBack.stillOut", { count: stillOut }),
              ]
                .filter(Boolean)
                .join(" · ") || t("offer.free")}
            </DefinitionItem>
          ))}
          {isCharged && <DefinitionItem label={t("orders.total")}>{format.money(totalCents, currency)}</DefinitionItem>}
        </DefinitionList>
      </Part>
      <Part title={t("drawer.history")}>
        <Timeline ariaLabel={t("drawer.history")}>
          {history.toReversed().map((entry, place) => (
            <TimelineItem
              key={place}
              title={historyLabel(entry)}
              meta={actorLabel(entry)}
              timestamp={dateTime(entry.createdAt)}
            >
              {entry.note}
            </TimelineItem>
          ))}
        </Timeline>
      </Part>
      {asking === "approve" && (
        <FormDialog
          size="sm"
          title={t("approve.title")}
          submitLabel={t("approve.confirm")}
          cancelLabel={t("actions.back")}
          draftName={false}
          initialValues={{ sendInvoice: isBilled && !invoice }}
          restsOn={[status, totalCents]}
          onSubmit={({ sendInvoice }) => does.approve({ order, sendInvoice })}
          onClose={stopAsking}
        >
          <p>{t("approve.body")}</p>
          {isBilled && !invoice && <CheckboxField name="sendInvoice" label={t("approve.sendInvoice")} />}
        </FormDialog>
      )}
      {(asking === "decline" || asking === "cancel") && (
        <ReasonDialog
          id="equipment-reason"
          maxLength={500}
          title={t(`${asking}.title`)}
          body={sentences(asking === "cancel" && t("cancel.body"), t("decline.body"))}
          label={t(`${asking}.reason`)}
          required={asking === "decline" && t("errors.codes.reason_required")}
          confirmLabel={t(`${asking}.confirm`)}
          cancelLabel={t("actions.back")}
          tone="danger"
          restsOn={status}
          onConfirm={(reason) => does[asking]({ order, reason })}
          onClose={stopAsking}
        />
      )}
      {asking === "takeBack" && <TakeBackDialog order={order} onClose={stopAsking} />}
      {dialog}
    </Drawer>
  );
}
