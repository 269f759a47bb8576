/*
 * Shows the tickets of one order in a panel, with a menu per ticket, and the attendees of its
 * tables on a second tab where there are any. Two pieces of state decide which dialog is up:
 * `open` for edit, seat and type, and `issuingTo` for add-ons, and both hold a position in the
 * ticket list. Menu entries and buttons set that state, and the dialogs at the end of the panel
 * are rendered from it with the ticket now found at that position. Refunds go another way: their
 * entry and their dialog both come from useOrderActions.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { formatPhoneDisplay } from "@/kit/phone/phone-numbers";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { labelled } from "@/kit/values/labelled";
import { addOnsQuery } from "@/tickets/inventory-queries";
import { fullName, isGood, isVoid, sumOf } from "./order";
import type { OrderDetail, OrderTicket, TableAttendees } from "./order";
import { useOrderRights } from "./order-rights";
import type { OrderRef } from "../order-service";
import { OrderStatusBadge } from "./OrderStatusBadge";
import { ChangeTicketTypeModal } from "./ChangeTicketTypeModal";
import { IssueAddOnModal } from "./IssueAddOnModal";
import { PanelList, PanelSection } from "./PanelSection";
import { SeatEditModal, TicketEditModal } from "./TicketModals";
import { useOrderActions } from "./useOrderActions";
import { useTicketNamer } from "./useTicketNamer";

/** Its holder still has it. */
const isHeld = (ticket: OrderTicket): boolean => !isVoid(ticket) && ticket.status !== "sold";

export function OrderTicketList({ order, detail, event }: { order: OrderRef; detail: OrderDetail; event: Event }) {
  const { t } = useTranslation("orders");
  const format = useFormat();
  const nameOf = useTicketNamer(event.id);
  const rights = useOrderRights(event);
  // The dialog belongs to the entries from actionsOf and has to stay rendered at the end of the
  // panel, or a refund chosen in a row's menu would have nowhere to show.
  const { actionsOf, dialog: refundDialog } = useOrderActions(event);
  const { tickets, tableAttendees } = detail;
  const { currency } = detail.order;
  const [tab, setTab] = useState("tickets");
  // `at` matters for "edit" and "seat". The "type" dialog gets the whole list, so its button
  // passes 0 merely to fill the field.
  const [open, setOpen] = useState<{ dialog: "edit" | "seat" | "type"; at: number }>();
  const [issuingTo, setIssuingTo] = useState<number>();
  // Groups are left out, and while the query has no data the list is empty, which keeps `issuing`
  // from offering anything.
  const addOns = useQuery(addOnsQuery(event.id)).data?.filter(({ isGroup }) => !isGroup) ?? [];
  // Stocks of 0 and 0 make this true, 0 and 3 false. An empty list gives true as well, but
  // `issuing` asks for addOns.length first.
  const isOutOfStock = addOns.every(({ stock }) => stock === 0);
  // One ticket with a seat is enough to give each row a seat line, with a dash for tickets that
  // have none, even where the event itself has no seats_io map.
  const hasSeats =
    (event.flagSeatMapAllowed && event.seatProvider === "seats_io") || tickets.some((one) => one.seatName);

  // Gives undefined unless add-ons can go to the ticket at this position. When all are out of
  // stock it still gives an object, so the entry appears disabled with its reason instead of
  // vanishing. A row's menu uses the result as a yes or no, while TicketEditModal takes the object
  // itself. Its onIssue leaves `open` alone, so the edit dialog stays mounted while the add-on
  // dialog is up.
  const issuing = (at: number) =>
    rights.change && tickets[at] && isGood(tickets[at]) && !event.flagGuestAddOnDisabled && addOns.length
      ? { isOutOfStock, onIssue: () => setIssuingTo(at) }
      : undefined;
  function refundOf(ticketId: string) {
    // Takes the first action whose name starts with "refund", so that prefix ties this to
    // useOrderActions. Without a match the row gets no refund entry.
    const refund = actionsOf(detail, ticketId).find(({ action }) => action.startsWith("refund"));
    // A copy without the icon, since the other entries of the row's menu have none.
    return refund && { ...refund, startIcon: undefined };
  }
  // Undefined when nothing is open or the list no longer reaches that position; the edit and seat
  // dialogs aren't rendered then.
  const edited = open && tickets[open.at];
  // Compared with undefined because 0 is the first ticket's position and would count as false.
  const receiver = issuingTo === undefined ? undefined : tickets[issuingTo];
  const dialog = { order, onClose: () => setOpen(undefined) };

  return (
    <PanelSection
      title={t("payment.tabs.tickets")}
      action={
        rights.change &&
        tickets.some(isHeld) && (
          <ChangeTicketTypeButton event={event} onClick={() => setOpen({ dialog: "type", at: 0 })} />
        )
      }
    >
      {tableAttendees.length > 0 && (
        <TabsGroup
          aria-label={t("payment.tabs.tickets")}
          tabs={["tickets", "attendees"].map((value) => ({ value, label: t(`payment.tabs.${value}`) }))}
          selectedValue={tab}
          onChange={setTab}
        />
      )}
      {tab === "attendees" && <TableAttendeesList tableAttendees={tableAttendees} />}
      {tab === "tickets" && tickets.length > 0 && (
        <PanelList>
          {tickets.map((ticket, at) => {
            // Editing a ticket or its seat takes rights.help, whereas add-ons and the change of
            // types take rights.change. A void or sold ticket can't be edited here with either.
            const mayEdit = rights.help && isHeld(ticket);
            // The same number is shown in the row and decides on the refund entry: at 0 there is
            // none, even for a ticket that is still held.
            const cost = sumOf([ticket.cost], currency);
            // The key prefers ticketHash, then id; the position serves only where both are empty.
            return (
              <li key={ticket.ticketHash || ticket.id || at}>
                <div className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                  <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
                    <span className="tw:font-medium">{nameOf(ticket)}</span>
                    <OrderStatusBadge size="small" status={ticket.status} />
                    {ticket.tags.map((tag) => (
                      <Badge key={tag} size="small" text={tag} />
                    ))}
                  </div>
                  <div className="tw:mt-0.5 tw:text-sm tw:text-ink-soft">
                    <div className="tw:flex tw:flex-wrap tw:gap-x-2">
                      <span className="tw:text-ink">{fullName(ticket.firstName, ticket.lastName)}</span>
                      <span className="tw:truncate">{ticket.email}</span>
                    </div>
                    {ticket.seatMapName && <div>{labelled(t("ticketCard.seatMap"), ticket.seatMapName)}</div>}
                    {hasSeats && <div>{labelled(t("ticketCard.seat"), ticket.seatName || "—")}</div>}
                    {ticket.notes && <div>{labelled(t("ticketCard.notes"), ticket.notes)}</div>}
                    {detail.ticketDataCapture[ticket.ticketHash]?.map(({ name, value }) => (
                      <div key={name}>
                        {name} <span className="tw:text-ink">{value}</span>
                      </div>
                    ))}
                    <div className="tw:text-xs tw:text-ink-faint">
                      {t("detail.contactInfo.ticketLabel", { id: ticket.plx_barcode || ticket.id })}
                    </div>
                  </div>
                </div>
                <span className="tw:tabular-nums">{format.money(cost, currency)}</span>
                <div className="tw:-my-1 tw:-mr-1.5 tw:empty:hidden">
                  <RowMenu
                    name={t("detail.contactInfo.ticketLabel", { id: ticket.id })}
                    actions={[
                      mayEdit && { label: t("ticketCard.editTicket"), onClick: () => setOpen({ dialog: "edit", at }) },
                      issuing(at) && {
                        label: t("ticketCard.issueAddon"),
                        disabled: isOutOfStock,
                        tooltip: t("modal.issueAddon.allGone"),
                        onClick: () => setIssuingTo(at),
                      },
                      mayEdit &&
                        (hasSeats || event.flagSeatMapAllowed) && {
                          label: t(ticket.seatName ? "ticketCard.changeSeat" : "ticketCard.assignSeat"),
                          onClick: () => setOpen({ dialog: "seat", at }),
                        },
                      isHeld(ticket) && cost > 0 && refundOf(ticket.id),
                    ]}
                  />
                </div>
              </li>
            );
          })}
        </PanelList>
      )}
      {open?.dialog === "type" && <ChangeTicketTypeModal {...dialog} event={event} tickets={tickets} />}
      {edited && open.dialog === "seat" && <SeatEditModal {...dialog} ticket={edited} />}
      {edited && open.dialog === "edit" && (
        <TicketEditModal {...dialog} event={event} ticket={edited} addOns={issuing(open.at)} />
      )}
      {receiver && (
        <IssueAddOnModal
          order={order}
          ticket={receiver}
          addOns={addOns}
          issued={detail.addOns}
          onClose={() => setIssuingTo(undefined)}
        />
      )}
      {refundDialog}
    </PanelSection>
  );
}

function ChangeTicketTypeButton({ event, onClick }: { event: Event; onClick: () => void }) {
  const { t } = useTranslation("orders", { keyPrefix: "changeTicket" });
  const button = (
    <Button variant="tertiary" size="sm" disabled={event.isPlxEvent} onClick={onClick}>
      {t(event.flagTimeSlotsEnabled ? "changeTimeSlot" : "changeTicketType")}
    </Button>
  );
  // The tooltip and the disabled state hang on the same flag, so a button that works is never
  // wrapped.
  return event.isPlxEvent ? <OverlayTrigger tooltip={t("tooltip")}>{button}</OverlayTrigger> : button;
}

/**
 * Gives one framed list per table, whose first row names the table and counts its attendees. A
 * table without a name is called by its type's ID, and without that just by the general word. A
 * phone number for which formatPhoneDisplay gives nothing is shown as it is.
 */
function TableAttendeesList({ tableAttendees }: { tableAttendees: TableAttendees[] }) {
  const { t } = useTranslation("orders", { keyPrefix: "attendees" });
  return tableAttendees.map(({ tableName, tableTypeID, attendees }, place) => (
    <PanelList key={place}>
      <li className="tw:justify-between">
        <span className="tw:font-medium">
          {tableName || (tableTypeID ? t("tableType", { id: tableTypeID }) : t("table"))}
        </span>
        <span className="tw:text-ink-soft">{t("attendee", { count: attendees.length })}</span>
      </li>
      {attendees.map(({ id, firstName, lastName, email, phone }, at) => (
        <li key={id || at}>
          <div className="tw:min-w-0 tw:wrap-anywhere">
            {fullName(firstName, lastName) || t("unnamedAttendee")}
            <div className="tw:text-sm tw:text-ink-soft">
              {[email, formatPhoneDisplay(phone) || phone].filter(Boolean).join(" · ")}
            </div>
          </div>
        </li>
      ))}
    </PanelList>
  ));
}
