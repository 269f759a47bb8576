import { readDate } from "@/kernel/format/dates";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";
import { searchable, searchWords } from "@/kit/values/typed-search";
import { ticketLabel } from "@/tickets/slot-groups";
import type { TimeSlots } from "@/tickets/useTimeSlots";
import { customerEmailOf, fullName, isDisputed, statusOf, typeIdOf, type OrderListItem } from "../detail/order";

const FIGURES = { day: "numeric", month: "numeric" } as const;
const WORDS = { day: "numeric", month: "long" } as const;

/** "01/07" as "1/7", and "09.00" as "9.00". Days such as "2028-07-01" stay. */
export const unpadded = (day: string): string => day.replace(/(?<!-)\b0(?=[1-9])/g, "");

/** By their ids, what rows say of an event's time slots and are found by. Made once, since dates are slow to write. */
export const readSlots = (slots: TimeSlots, format: Format) =>
  new Map(
    [...slots].map(([id, slot]) => {
      const { slotGroupName, slotStartDate: start } = slot;
      const time = format.venueTime(start);
      const days = [
        start?.slice(0, "YYYY-MM-DD".length),
        time,
        format.venueDay(start, WORDS),
        format.venueDay(start, { ...WORDS, year: "numeric" }),
        unpadded(time),
        unpadded(format.venueDay(start, FIGURES)),
        unpadded(format.venueDay(start, { ...FIGURES, year: "numeric" })),
      ];
      return [
        id,
        {
          label: ticketLabel(slot, format),
          // Some remember nothing but the hour.
          texts: [slotGroupName, start?.slice("YYYY-MM-DD ".length, "YYYY-MM-DD HH:mm".length)],
          day: ` ${searchWords(days.join(" ")).join(" ")} `,
        },
      ];
    }),
  );

type Slots = ReturnType<typeof readSlots>;

function breakdownOf({ order, tickets }: OrderListItem, slots?: Slots) {
  const types = new Map<string, { type: string; count: number; totalCost?: number }>();
  for (const ticket of tickets) {
    const type = slots?.get(typeIdOf(ticket))?.label ?? ticket.ticketType;
    if (!type) continue;
    const { count = 0, totalCost } = types.get(type) ?? {};
    const minor = decimalToMinor(ticket.cost, order.currency);
    types.set(type, { type, count: count + 1, totalCost: minor === null ? totalCost : (totalCost ?? 0) + minor });
  }
  return [...types.values()];
}

function toOrderRow(raw: OrderListItem, slots?: Slots) {
  const { order, tickets } = raw;
  const ticketsBreakdown = breakdownOf(raw, slots);
  const [customerName, customerEmail] = [
    fullName(order.billingFirstName, order.billingLastName),
    customerEmailOf(order),
  ];
  const notes = order.searchOrderNotes.join(". ");
  const ofTickets = tickets.flatMap((one) => [
    one.id,
    one.plx_barcode,
    one.ticketType,
    ...(slots?.get(typeIdOf(one))?.texts ?? []),
    fullName(one.firstName, one.lastName),
    one.email,
    one.seatName,
    // Whoever sits on "Stalls-A-3" says "A3".
    one.seatName.replaceAll("-", ""),
    // The night of a play.
    one.seatMapName,
    ...one.tags,
  ]);
  return {
    raw,
    id: order.id,
    status: order.status,
    placedAt: readDate(order.orderDateTime, "UTC")?.getTime() ?? 0,
    customerName,
    customerEmail,
    ticketsCount: tickets.length,
    refundedCount: tickets.filter((one) => statusOf(one) === "refunded").length,
    cancelledCount: tickets.filter((one) => statusOf(one) === "cancelled").length,
    /** Each type's cost is in minor units, as the revenue is. */
    ticketsBreakdown,
    ticketsLabel: ticketsBreakdown.map(({ count, type }) => `${count} x ${type}`).join("\n"),
    revenue: decimalToMinor(order.totalCost, order.currency),
    notes,
    searchText: searchable(
      [
        order.id,
        fullName(order.billingFirstName, order.billingLastName),
        customerEmail,
        order.billingEmail,
        order.discountCode,
        notes,
        ...ofTickets,
      ].join("\n"),
    ),
    /** The days that its tickets are for, each in the ways in which people type it. */
    slotDays: tickets.flatMap((one) => slots?.get(typeIdOf(one))?.day ?? []),
    isDisputed: isDisputed(order),
    slots,
    className: isDisputed(order) ? "tw:bg-caution-soft" : undefined,
  };
}

export type OrderRow = ReturnType<typeof toOrderRow>;

// A long list is handed over again with each page that arrives.
const rows = new WeakMap<OrderListItem, OrderRow>();

export const toOrderRows = (items: OrderListItem[], slots?: Slots): OrderRow[] =>
  items.map((item) => {
    const known = rows.get(item);
    if (known && known.slots === slots) return known;
    const row = toOrderRow(item, slots);
    rows.set(item, row);
    return row;
  });
