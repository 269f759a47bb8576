// What is hired and bought for one act or one stage.
import { amount, flag, id, list, number, record, text } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { recordQuery } from "@/kernel/cache/queries";

/** The records whose changes concern the hire lists. */
export const hireListsFollow = [
  "hire_line",
  "hire_need",
  "hire_supplier",
  "hire_package",
  "talent_booking",
  "purchase_order",
];

const HubHireSummary = record({
  lines: list(
    record({
      /** "production", "backline" or "hospitality". */
      list: text,
      lineId: id,
      quantity: number,
      name: text,
      days: list(text),
      /** The act's rider has changed, and somebody has to decide. */
      toReview: flag,
    }),
  ),
  costs: list(
    record({
      /** "booking_costs" where the booking names the cost, else it comes from the list. */
      source: text,
      list: text,
      cents: amount,
      currency: text,
    }),
  ),
});

interface HiredFor {
  bookingId?: string | null;
  stageId?: string | null;
}

export const hireSummaryQuery = (eventId: string, { bookingId, stageId }: HiredFor) => ({
  ...recordQuery({
    path: `event/${eventId}/hire-lists/summary`,
    params: { talent_booking_id: toServerId(bookingId), stage_id: toServerId(stageId) },
    of: HubHireSummary,
  }),
  meta: { follows: [...hireListsFollow, "booking_cost"] },
});
