/*
 * Lists a customer's orders as cards, each with its own menu, and opens the resend dialog or an
 * order's panel over them. The list component holds which order is open and which is being resent;
 * the cards only report clicks and draw the menu they are given. Each card works out its own
 * dates, which for events with time slots takes a further query for the order. The orders
 * themselves come from the parent, so a change to resale shows once the refreshed data comes back
 * down as props.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { buildPublicEventUrl } from "@/kernel/events/event";
import { useListedEvents } from "@/kernel/events/event-list";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { EventSummaryCard } from "@/kit/display/EventSummaryCard";
import { Card } from "@/kit/layout/Card";
import { Spinner } from "@/kit/status/Spinner";
import { comma } from "@/kit/values/sentences";
import { useTimeSlots } from "@/tickets/useTimeSlots";
import { orderQuery, toggleOrderResale, touchedBy, type OrderRef } from "../order-service";
import { isVoid, typeIdOf } from "../detail/order";
import { ResendOrderEmailModal } from "../detail/OrderDialogs";
import { OrderPanel } from "../detail/OrderPanel";
import { OrderStatusBadge, statusLabelOf } from "../detail/OrderStatusBadge";
import { eventIdOfOrder, orderEventsOf, type CustomerOrder, type CustomerRef } from "./customer-details";

interface CustomerOrdersListProps extends CustomerRef {
  orders: CustomerOrder[];
  /**
   * Used for resending when the order has no email of its own.
   */
  email: string;
  primaryEventId?: string;
  /** Left out once all orders are there. */
  onLoadMore?: () => void;
  isLoadingMore: boolean;
  onOpenBrandCustomer: (customerId: string) => void;
}

/**
 * The two status checks treat unknown values differently: this one lists the statuses without
 * tickets, so an unlisted status passes, while isResellable names the ones it accepts, so an
 * unlisted status fails. Both ignore case, so "Refunded" is excluded here.
 */
const hasTickets = ({ status }: CustomerOrder) => !["cancelled", "refunded", "sold"].includes(status.toLowerCase());
const isResellable = ({ status }: CustomerOrder) => ["paid", "for sale"].includes(status.toLowerCase());

export function CustomerOrdersList(props: CustomerOrdersListProps) {
  const { brandId, customerId, orders, email, primaryEventId, onLoadMore, isLoadingMore, onOpenBrandCustomer } = props;
  const { t } = useTranslation("customers");
  const managesEvent = useMay("event.manage");
  // Only decides where the link to the event leads: its details page with this permission, its
  // main page without.
  const [openId, setOpenId] = useState<string>();
  const [resent, setResent] = useState<CustomerOrder>();
  const refOf = (order: CustomerOrder): OrderRef => ({
    brandId,
    eventId: eventIdOfOrder(order),
    orderId: order.orderId,
  });
  // Sends the opposite of the order's present flag: an order whose resale is not disabled is sent
  // disabled: true, a blocked one false. What gets refreshed is worked out from the same reference
  // that was written to.
  const resale = useWrite({
    write: (order: CustomerOrder, attempt) =>
      toggleOrderResale(refOf(order), { disabled: !order.disableResale }, attempt),
    refreshes: (order) => touchedBy(refOf(order)),
  });
  // Compares ids, so just the order being written shows as busy and the menus of the others stay
  // as they are.
  const isUpdating = (order: CustomerOrder) => resale.pendingInput?.orderId === order.orderId;

  async function copy(text: string | null | undefined) {
    await copyAndTell(text, t("events:eventCard.copiedToClipboard"), t("events:eventCard.copyFailed"));
  }

  /** An order is cancelled in its own panel, where one sees what it holds. */
  function menuOf(order: CustomerOrder): Actions {
    // May be empty. The entries that need an event then become falsy values in the list, which
    // leaves copying the order id.
    const eventId = eventIdOfOrder(order);
    // With several events on an order, the first one supplies the slug. Without a slug no address
    // is built, and copy receives the missing value as it is.
    const slug = orderEventsOf(order)[0]?.slug;
    const resaleLabel = t(order.disableResale ? "orderActions.unblockResale" : "orderActions.blockResale");
    const eventActions = [
      { label: t("orders:detail.openEvent"), to: `/event/${eventId}${managesEvent ? "/details" : ""}` },
      { label: t("orders:detail.copyEventLink"), onClick: () => void copy(slug && buildPublicEventUrl({ slug })) },
      { label: t("orders:detail.viewEventOrders"), to: `/event/${eventId}/orders` },
    ];
    // The event's own entries are added only to orders of the primary event. Checking eventId
    // first keeps an order without an event from matching an undefined primaryEventId.
    return [
      eventId && { label: t("orders:detail.contactInfo.viewOrder"), onClick: () => setOpenId(order.orderId) },
      { label: t("orders:detail.copyOrderId"), onClick: () => void copy(order.orderId) },
      eventId && hasTickets(order) && { label: t("orderActions.resend"), onClick: () => setResent(order) },
      eventId &&
        isResellable(order) && {
          label: isUpdating(order) ? t("orderActions.updatingResale") : resaleLabel,
          isLoading: isUpdating(order),
          onClick: () => resale.start(order),
        },
      ...(eventId && eventId === primaryEventId ? eventActions : []),
    ];
  }

  // The open order is looked up by id on each render, so the panel and its neighbours follow the
  // current list after a refresh or after more orders load. If nothing is open or the id isn't
  // found, place is -1, opened is undefined and no panel is drawn.
  const openable = orders.filter(eventIdOfOrder);
  const place = openable.findIndex(({ orderId }) => orderId === openId);
  const opened = openable[place];
  // Gives undefined where there is no neighbour, so a step past either end gets no handler. With
  // three openable orders and place 0, previous is undefined and next opens the second.
  const stepTo = (order: CustomerOrder | undefined) => order && (() => setOpenId(order.orderId));

  return (
    <Card title={t("orders.tabLabel")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      {orders.length === 0 && <p className="tw:text-ink-soft">{t("orders.empty")}</p>}
      <ul aria-label={t("orders.tabLabel")} className="tw:flex tw:flex-col tw:gap-3 tw:empty:hidden">
        {orders.map((order) => (
          <CustomerOrderCard
            key={order.orderId}
            order={order}
            orderRef={refOf(order)}
            menu={menuOf(order)}
            isMenuBusy={isUpdating(order)}
            onClick={() => setOpenId(order.orderId)}
          />
        ))}
      </ul>
      {onLoadMore && (
        <Button
          variant="tertiary"
          disabled={isLoadingMore}
          startIcon={isLoadingMore ? <Spinner /> : undefined}
          onClick={onLoadMore}
        >
          {t(isLoadingMore ? "details.loadingMoreOrders" : "details.loadMoreOrders")}
        </Button>
      )}
      {resent && (
        <ResendOrderEmailModal
          order={refOf(resent)}
          resendEmail={resent.email || email}
          onClose={() => setResent(undefined)}
        />
      )}
      {opened && (
        <OrderPanel
          eventId={eventIdOfOrder(opened)}
          orderId={opened.orderId}
          onPrevious={stepTo(openable[place - 1])}
          onNext={stepTo(openable[place + 1])}
          onClose={() => setOpenId(undefined)}
          onOpenBrandCustomer={(other) => {
            // The order's panel closes first in either case. If its customer is the one already
            // shown, that is enough, as this list belongs to their details.
            setOpenId(undefined);
            if (other.customerId !== customerId) onOpenBrandCustomer(other.customerId);
          }}
        />
      )}
    </Card>
  );
}

interface CustomerOrderCardProps {
  order: CustomerOrder;
  orderRef: OrderRef;
  menu: Actions;
  isMenuBusy: boolean;
  onClick: () => void;
}

/**
 * When its tickets are for, or were until all of them were called off. Of an event with time slots, only the order itself
 * tells which they are.
 */
function useStarts(order: OrderRef, eventStart = ""): string[] {
  // An event not found in the list might have time slots, so it is treated as if it had them. Only
  // a listed event with the flag off skips that path.
  const listed = useListedEvents().events.find(({ id }) => id === order.eventId);
  const mayHaveSlots = !listed || listed.flagTimeSlotsEnabled;
  const slots = useTimeSlots(mayHaveSlots ? order.eventId : "");
  // The order is fetched only once the event proves to have slots, which spares a request per card
  // for other events.
  const { data } = useQuery({ ...orderQuery(order), enabled: !!slots?.size });
  // Until the slots are known no date is given, since the event's own start could be the wrong one
  // for these tickets.
  if (mayHaveSlots && !slots) return [];
  const tickets = data?.tickets ?? [];
  // Void tickets count only if there are no others. With tickets for 18:00 and 20:00 and a void
  // one for 22:00, the first two starts are used; if all three are void, all three are. A ticket
  // whose type has no slot falls back to the event's start.
  const held = tickets.filter((ticket) => !isVoid(ticket));
  const starts = slots?.size
    ? (held.length ? held : tickets).map((ticket) => slots.get(typeIdOf(ticket))?.slotStartDate ?? eventStart)
    : [eventStart];
  // Several tickets for one slot give one date, and missing starts drop out. The sort compares the
  // start values as text.
  return [...new Set(starts)].filter(Boolean).toSorted();
}

function CustomerOrderCard({ order, orderRef, menu, isMenuBusy, onClick }: CustomerOrderCardProps) {
  const { t } = useTranslation("customers");
  const format = useFormat();
  const { orderId, netRevenue, currency } = order;
  const [event] = orderEventsOf(order);
  // An order without events passes undefined here, which becomes an empty start and is filtered
  // out, so the card has no date.
  const starts = useStarts(orderRef, event?.startDate);
  const name = event?.name ?? t("orders.unknownEvent");
  const orderLine = `#${orderId} · ${format.day(order.purchasedAt)}`;
  // The revenue is a decimal amount and the formatter is given minor units, so it is converted
  // first, by the order's own currency.
  const total = format.money(decimalToMinor(netRevenue, currency), currency);
  // Takes the place of the menu's usual trigger while this order's resale setting is being
  // written.
  const busyMenu = (
    <Button
      variant="transparent"
      size="icon-compact"
      aria-label={t("orderActions.updatingResale")}
      startIcon={<Spinner />}
    />
  );
  // One button is stretched over the whole card instead of wrapping it, because the menu has a
  // button too and buttons can't be nested. It has no text, so its label joins name, order line,
  // total and status. The summary is kept static so that the positioned button lies over it and
  // takes the clicks.
  return (
    <li className="tw:relative tw:flex tw:flex-col tw:gap-2.5 tw:rounded-card tw:border tw:border-line tw:p-3 tw:hover:bg-hover">
      <button
        type="button"
        aria-label={[name, orderLine, total, statusLabelOf(order.status, t)].join(", ")}
        className="tw:absolute tw:inset-0 tw:rounded-card"
        onClick={onClick}
      />
      <EventSummaryCard
        variant="condensed"
        className="tw:static"
        name={name}
        imageUrl={event?.imageUrl}
        dateLabel={starts.map((start) => format.venueTime(start)).join(comma())}
        place={event?.location}
        actions={<RowMenu name={`#${orderId}`} actions={menu} trigger={isMenuBusy ? busyMenu : undefined} />}
      />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:border-t tw:border-line tw:pt-2.5">
        <span className="tw:font-medium tw:tabular-nums">{total}</span>
        <span className="tw:grow tw:text-xs tw:text-ink-soft">{orderLine}</span>
        <OrderStatusBadge status={order.status} />
      </div>
    </li>
  );
}
