/*
 * Shows one purchase order in a drawer, with the steps that can be taken on it in the footer.
 * `OrderDrawer` loads the order and gives the same data to the body and to `OrderActions`. The
 * actions remember which dialog is open, and the version and status it was opened on. Sending and
 * cancelling use that remembered version, so a change made by a colleague in the meantime isn't
 * silently passed over.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { TextAreaField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";
import { closeOnConflict } from "../contracts/close-on-conflict";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { useContractsLabels } from "../useContractsLabels";
import { GoodsCheckPanel } from "./GoodsCheckPanel";
import { orderQuery, type PurchaseOrder } from "./orders";
import { PurchaseOrderInvoices } from "./PurchaseOrderInvoices";
import { useOrderActions } from "./useOrderActions";

interface OrderDrawerProps {
  eventId: string;
  orderId: string;
  /**
   * Without it the whole footer is left out, whatever the order allows; the invoices in the body
   * get it too.
   */
  canEdit: boolean;
  /**
   * `needsEmail` is true when the user wanted to send the order but it has no address, so that
   * editing starts with what is lacking.
   */
  onEdit: (order: PurchaseOrder, needsEmail?: boolean) => void;
  onClose: () => void;
}

export function OrderDrawer({ eventId, orderId, canEdit, onEdit, onClose }: OrderDrawerProps) {
  const { t, money, date } = useContractsLabels();
  const order = useQuery(orderQuery(eventId, orderId));
  // Until the order is there, the title is a general one and there is no footer. A line's price is
  // quantity times unit price, 3 at 250 giving 750, while a null unit price goes to `money` as
  // null and not as 0. The total is the order's own and isn't added up here. Lines are keyed by
  // their place in the list.
  return (
    <Drawer
      open
      isBodyTabStop
      title={order.data ? `${order.data.poNumber} · ${order.data.supplierName}` : t("section.views.orders")}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        canEdit && !!order.data?.allowedActions.length && <OrderActions {...{ eventId, onEdit }} order={order.data} />
      }
    >
      <LoadState of={order}>
        {(data) => (
          <>
            {/^(draft|approved)$/.test(data.status) && <EventOffNotice />}
            <div className="tw:flex tw:flex-col tw:gap-1 tw:wrap-anywhere">
              <div className="tw:mb-1 tw:flex tw:flex-wrap tw:items-center tw:gap-2">
                <StatusBadge status={data.status} texts="eventContracts:orders.status" exceptions={{ sent: "orin" }} />
                {data.source === "orin" && t("orders.byOrin")}
              </div>
              {data.supplierEmail && <p>{data.supplierEmail}</p>}
              {data.deliveryDate && <p>{t("orders.deliverBy", { date: date(data.deliveryDate) })}</p>}
              {data.cancelReason && <p>{t("drawer.voidedBecause", { reason: data.cancelReason })}</p>}
            </div>
            <table className="tw:w-full tw:tabular-nums">
              <caption className="tw:sr-only">{t("orders.drawer.lines")}</caption>
              <tbody>
                {data.lines.map(({ name, quantity, unitCents }, place) => (
                  <tr key={place} className="tw:border-b tw:border-line">
                    <td className="tw:py-2 tw:pr-3 tw:wrap-anywhere">{t("orders.drawer.line", { quantity, name })}</td>
                    <td className="tw:py-2 tw:text-right">{money(unitCents && quantity * unitCents, data.currency)}</td>
                  </tr>
                ))}
                <tr className="tw:font-semibold">
                  <th scope="row" className="tw:py-2 tw:text-left">
                    {t("orders.drawer.total")}
                  </th>
                  <td className="tw:py-2 tw:text-right">{money(data.totalCents, data.currency)}</td>
                </tr>
              </tbody>
            </table>
            <PurchaseOrderInvoices {...{ eventId, canEdit }} order={data} />
            <GoodsCheckPanel check={data.goodsCheck} />
          </>
        )}
      </LoadState>
    </Drawer>
  );
}

/**
 * The order is required here: the drawer only renders the actions once it has loaded and allows at
 * least one.
 */
type OrderActionsProps = Pick<OrderDrawerProps, "eventId" | "onEdit"> & { order: PurchaseOrder };

/** What can be done with an order as it stands; the next step comes last. */
function OrderActions({ eventId, order, onEdit }: OrderActionsProps) {
  const { t } = useContractsLabels();
  const actions = useOrderActions(eventId);
  // The version and status are copied at opening, as `order` can be refreshed behind an open
  // dialog. The status matters for sending, which can be allowed both before and after the order
  // is sent: if a colleague sends it first, "send" may still be allowed, but it would now be a
  // second sending.
  const [opened, setOpened] = useState<{ dialog: "send" | "cancel"; version: number; status: string }>();
  // The address has three cases: a text, an empty or null one when there is none, and undefined
  // when it isn't shown to this user.
  const { id: orderId, version, status, allowedActions, supplierName: name, supplierEmail: email } = order;
  // The list that comes with the order decides which buttons there are. The status only changes
  // how the send button looks and reads.
  const may = (action: string) => allowedActions.includes(action);
  const isSent = status === "sent";
  // Gives back a click handler that holds the version and status of the render in which the button
  // was shown.
  const open = (dialog: "send" | "cancel") => () => setOpened({ dialog, version, status });
  // Leaves `unsent` alone, so closing a dialog doesn't lose a message that was kept.
  const close = () => setOpened(undefined);
  /** Written for a version that a colleague has changed: it waits until the user has read theirs. */
  const [unsent, setUnsent] = useState("");
  // A dialog goes for good with the step that it is for, also when a colleague was first.
  if (opened && (!may(opened.dialog) || (opened.dialog === "send" && opened.status !== status))) close();
  /** What the user saw when the dialog opened. */
  const seen = { orderId, version: opened?.version ?? version };
  // Approving has no dialog and so sends the current version, while the dialogs send `seen`.
  // Sending opens its dialog when there is an address, or when it is undefined; the text then
  // names only the supplier. With a null or empty address it leads to the edit form, because there
  // is nowhere to send to.
  return (
    <>
      {may("cancel") && (
        <Button variant="tertiary" className="tw:mr-auto" onClick={open("cancel")}>
          {t("orders.drawer.cancel")}
        </Button>
      )}
      {may("edit") && (
        <Button variant="tertiary" onClick={() => onEdit(order)}>
          {t("orders.drawer.edit")}
        </Button>
      )}
      {may("approve") && (
        <Button
          data-confirms
          isLoading={actions.approve.isPending}
          onClick={() => actions.approve.start({ orderId, version })}
        >
          {t("orders.drawer.approve")}
        </Button>
      )}
      {may("send") && (
        <Button
          variant={isSent ? "tertiary" : "primary"}
          onClick={email || email === undefined ? open("send") : () => onEdit(order, true)}
        >
          {t(isSent ? "common:resend" : "orders.drawer.send")}
        </Button>
      )}
      {opened?.dialog === "send" && (
        <FormDialog
          title={t("orders.drawer.sendTitle")}
          submitLabel={t("orders.drawer.send")}
          cancelLabel={t("actions.back")}
          // It was meant for this order, which the title doesn't name.
          draftName={false}
          initialValues={{ message: unsent }}
          onSubmit={({ message }) =>
            actions.send({ ...seen, message: message.trim() }).catch((failure) => {
              // Comes first on purpose: if it throws, the next line doesn't run and the message
              // isn't copied. If it returns, the rejection counts as handled.
              closeOnConflict(failure);
              // Kept outside the dialog, which loses its own values when it goes. The next opening
              // starts with this text, untrimmed as it was typed, and with the order's newer
              // version.
              setUnsent(message);
            })
          }
          onClose={close}
        >
          <p>{t(email ? "orders.drawer.sendBody" : "orders.drawer.sendBodyByName", { name, email })}</p>
          <TextAreaField name="message" label={t("send.message")} hint={t("orders.drawer.messageHint")} />
        </FormDialog>
      )}
      {opened?.dialog === "cancel" && (
        <ReasonDialog
          title={t("orders.drawer.cancelTitle")}
          body={t("orders.drawer.cancelBody")}
          id="contracts-reason"
          label={t("drawer.voidReason")}
          confirmLabel={t("orders.drawer.cancel")}
          cancelLabel={t("actions.back")}
          tone="danger"
          onConfirm={(reason) => actions.cancel({ ...seen, reason }).catch(closeOnConflict)}
          onClose={close}
        />
      )}
    </>
  );
}
