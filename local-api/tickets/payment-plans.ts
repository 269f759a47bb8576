/*
 * Keeps a payment plan for an event, stored under the event's id, and previews how an order would
 * be split into a down payment and instalments. Storing and previewing share one range check, and
 * the preview saves nothing. Its money becomes whole minor units of the event's main currency
 * first, is split there and is turned back at the end, so that the parts add up to the total.
 */
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { clockAt } from "../events/event-rules.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { mainCurrencyOf, toDecimal, toMinor } from "../sales/figures.ts";
import { table } from "../table.ts";
import { toApiDay } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/**
 * The two durations are days, as previewOf multiplies them by DAY. A downPaymentMode of "fixed"
 * reads downPaymentAmount; any other value reads downPaymentPercent, where 20 means a fifth.
 */
interface Plan {
  paymentPlanEnabled?: boolean;
  numberOfInstalments: number;
  durationOfInstalments: number;
  lastInstalment: number;
  orderCancellation?: number;
  downPaymentMode: string;
  downPaymentScope?: string;
  downPaymentAmount?: number;
  downPaymentPercent?: number;
}

interface PreviewRequest extends Plan {
  ticketPrice: number;
  ticketCount: number;
  isTable?: boolean;
  tableDepositPercent?: number;
  tableMinGuests?: number;
  tableGuestCount?: number;
  tableCostPerAdditionalGuest?: number;
}

/** In minor units: the least that a card can be charged. */
const LEAST_CHARGE = 50;

/** By their events' ids. */
export const paymentPlans = table<Plan & { id: string }>(() => [
  {
    id: "105",
    paymentPlanEnabled: true,
    numberOfInstalments: 4,
    durationOfInstalments: 14,
    lastInstalment: 14,
    orderCancellation: 7,
    downPaymentMode: "percentage",
    downPaymentPercent: 20,
  },
]);

function check(plan: Plan): void {
  const outside = (value: unknown, most: number) =>
    !(Number.isInteger(value) && Number(value) >= 1 && Number(value) <= most) && `Must be from 1 to ${most}`;
  refuseFields({
    numberOfInstalments: outside(plan.numberOfInstalments, 24),
    durationOfInstalments: outside(plan.durationOfInstalments, 365),
    lastInstalment: outside(plan.lastInstalment, 365),
  });
}

function previewOf(world: World, event: EventRow, asked: PreviewRequest) {
  const currency = mainCurrencyOf(event);
  const minor = (amount = 0) => toMinor(amount, currency);
  const major = (amount: number) => Number(toDecimal(amount, currency));
  // Fewer guests than the minimum give 0, not a discount: with a minimum of 10, 8 guests add
  // nothing and 12 add the cost of 2.
  const moreGuests = Math.max(0, (asked.tableGuestCount ?? 0) - (asked.tableMinGuests ?? 0));
  const orderTotal =
    minor(asked.ticketPrice) * asked.ticketCount + moreGuests * minor(asked.tableCostPerAdditionalGuest);
  // Without a deposit percentage this is the whole order. With 30 on an order of 1000.00, 300.00
  // goes through the plan and 700.00 is due at check-in.
  const total = Math.round((orderTotal * (asked.tableDepositPercent ?? 100)) / 100);
  const fixed = minor(asked.downPaymentAmount) * (asked.downPaymentScope === "per_ticket" ? asked.ticketCount : 1);
  const share = Math.round((total * (asked.downPaymentPercent ?? 0)) / 100);
  // Held to the total, since a larger fixed amount would leave a negative rest to split.
  const downPayment = Math.min(total, asked.downPaymentMode === "fixed" ? fixed : share);

  const today = clockAt(event, world.now()).slice(0, 10);
  const start = Date.parse((event.startDate || today).slice(0, 10));
  const scenarios = Array.from({ length: asked.numberOfInstalments }, (_, shorter) => {
    const count = asked.numberOfInstalments - shorter;
    // With 4 instalments, 14 days apart and the last 14 days before the start, this is 14 + 4 * 14
    // = 70 days; with one instalment it is 28.
    const daysBefore = asked.lastInstalment + count * asked.durationOfInstalments;
    const until = toApiDay(start - daysBefore * DAY);
    // What doesn't divide is spread over the first instalments.
    const [each, odd] = [Math.floor((total - downPayment) / count), (total - downPayment) % count];
    // A rest of 80.00 over 3 gives each = 2666 and odd = 2: two instalments of 26.67 and one of
    // 26.66. An empty part is filtered out below.
    const instalments = [
      { count: odd, amount: major(each + 1) },
      { count: count - odd, amount: major(each) },
    ];
    return {
      instalmentCount: count,
      until,
      isPast: until < today,
      isUnreachable: until < (event.salesStartDate ?? "").slice(0, 10),
      isBelowMinimum: each < LEAST_CHARGE,
      downPayment: major(downPayment),
      instalments: instalments.filter((part) => part.count && part.amount),
      total: major(total),
    };
  });
  // Scenarios run from the most instalments down to one, so this finds the longest plan still
  // open. If none is, no scenario gets isToday.
  const current = scenarios.find(({ isPast, isUnreachable }) => !isPast && !isUnreachable);
  return {
    id: event.id,
    orderTotal: major(orderTotal),
    ...(asked.isTable && { tableDeposit: major(total), dueAtCheckIn: major(orderTotal - total) }),
    scenarios: scenarios.map((scenario) => ({ ...scenario, isToday: scenario === current })),
  };
}

export function addPaymentPlanRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/payment-plan";
  const show = (id: string) => ({ data: toResource("payment_plan", paymentPlans(world).find(id) ?? { id }) });

  app.get(path, (c) => c.json(show(eventFor(c, "event.manage").id)));

  app.on(["POST", "PUT"], path, async (c) => {
    const { id } = eventFor(c, "event.manage");
    const sent = await readAttributes<Plan>(c);
    oncePerRequestKey(c, world, () => {
      const stored = paymentPlans(world).find(id);
      if (stored && c.req.method === "POST") throw new Refusal(422, "This event has a payment plan already");
      if (!stored && c.req.method === "PUT") throw new Refusal(404, "Payment plan not found");
      if (sent.paymentPlanEnabled) check(sent);
      // Stored fields that weren't sent survive, and id comes last so that the body can't move the
      // plan to another event.
      paymentPlans(world).add({ ...stored, ...sent, id });
    });
    return c.json(show(id));
  });

  app.post(`${path}/preview`, async (c) => {
    const event = eventFor(c, "event.manage");
    const asked = await readAttributes<PreviewRequest>(c);
    // Runs whatever paymentPlanEnabled says, as the number of instalments becomes an array length
    // and a divisor.
    check(asked);
    return c.json({ data: toResource("payment_plan_preview", previewOf(world, event, asked)) });
  });
}
