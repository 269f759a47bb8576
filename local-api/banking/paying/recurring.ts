/*
 * Stores payments that repeat weekly or monthly, or happen once, and places them when the world's
 * clock reaches their day. A new row waits for approval or goes straight to setUp, and after a
 * short delay planNext picks the next day and sets a timer. When the timer has paid, planNext runs
 * again, until nextDayOf finds no further day and the row is finished. The action route moves rows
 * between statuses. Timers read the row again when they fire, so changing its status is enough to
 * hold back a payment.
 */
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankFor, refuseWhilePaused, SEEDED } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { PURPOSES, TEXT_LIMITS } from "../batches.ts";
import {
  bankHintOf,
  beneficiaries,
  beneficiaryName,
  beneficiaryOf,
  checkAccount,
  toAccount,
  type BeneficiaryRow,
} from "../beneficiaries.ts";
import { oweRest } from "../home/payee-rows.ts";
import { payeesFor } from "../home/payees.ts";
import { readMoney, toMoney } from "../money.ts";
import type { PaymentOrder } from "../payment-record.ts";
import { checkSecondPerson, paymentSettingsOf, toActor } from "../payment-settings.ts";
import { checkPayment, payments, placePayment } from "../payments.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, checkVersion, oncePerRequestId, refuseInvalid } from "../wire.ts";

const RECURRING = `${BANK}/recurring-payments`;
const SETTING_UP_TAKES = 2 * SECOND;
const WEEKDAYS = ["sunday", "monday", "tuesday", "wednesday", "thursday", "friday", "saturday"];

type Status = "awaiting_approval" | "setting_up" | "active" | "paused" | "stopped" | "declined" | "failed" | "finished";

interface RecurringRow {
  id: string;
  version: number;
  status: Status;
  order: PaymentOrder;
  /** As they were when it was set up. It pays no other account. */
  recipient: BeneficiaryRow;
  every: string;
  day?: string | number;
  startsOn: string;
  endsOn?: string;
  approvedBy?: string;
  nextOn?: string;
  lastOn?: string;
}

/**
 * Walks forward one UTC day at a time from the earliest day allowed until one fits the schedule.
 * The walk ends only if some day can fit, which is why create refuses unknown weekdays and month
 * days outside 1 to 31.
 */
function nextDayOf({ every, day, startsOn, endsOn, lastOn }: RecurringRow, now: Date): string | undefined {
  if (every === "once" && lastOn) return undefined;
  function isDue(at: number) {
    const date = new Date(at);
    if (every === "week") return WEEKDAYS[date.getUTCDay()] === day;
    // In a month too short for the chosen day, the last day stands in. With day 31, 30 April is
    // due because the next day is the 1st and 30 < 31, but 30 March isn't.
    const isMonthsLast = new Date(at + DAY).getUTCDate() === 1;
    return every === "once" || date.getUTCDate() === day || (isMonthsLast && date.getUTCDate() < Number(day));
  }
  // The day after lastOn is one of the lower bounds because planNext runs again on the very day it
  // paid. Without it, that same day would be found due a second time.
  let at = Math.max(Date.parse(startsOn), Date.parse(toApiDay(now)), lastOn ? Date.parse(lastOn) + DAY : 0);
  while (!isDue(at)) at += DAY;
  // Days are compared as text, and a payment that falls on endsOn itself still goes out.
  return endsOn && toApiDay(at) > endsOn ? undefined : toApiDay(at);
}

/**
 * Sets nextOn and the status together, then a timer for that day. Timers aren't cancelled, so the
 * callback must decide for itself whether it still applies.
 */
function planNext(world: World, row: RecurringRow): void {
  const day = (row.nextOn = nextDayOf(row, world.now()));
  row.status = day ? "active" : "finished";
  if (!day) return;
  world.clock.at(new Date(day), () => {
    // Pausing and resuming before the due day leaves two timers for it. The first to fire pays and
    // moves nextOn on, or ends or pauses the row, so the second stops here.
    if (row.status !== "active" || row.nextOn !== day) return;
    const { eventId } = row.order;
    const payeeIds = eventId ? payeesFor(world, eventId, row.order) : [];
    // toAnswer finds this row's payments by the same sourceId text, so the two must change
    // together.
    const order = { ...row.order, sourceId: `recurring_${row.id}`, payeeIds };
    const payment = placePayment(world, order, row.recipient);
    oweRest(world, payment);
    const { failure } = payment;
    // A failure on the recipient's side pauses the row and leaves lastOn alone, so the missed day
    // doesn't count as paid. After other failures the day counts as done and the schedule goes on.
    if (failure?.code.startsWith("RECIPIENT_"))
      return void Object.assign(row, { status: "paused", version: row.version + 1 });
    row.lastOn = day;
    planNext(world, row);
  });
}

function setUp(world: World, row: RecurringRow): void {
  row.status = "setting_up";
  // A row can be stopped while it is being set up, and the status check keeps this timer from
  // making it active again.
  world.clock.after(SETTING_UP_TAKES, () => row.status === "setting_up" && planNext(world, row));
}

export const recurringPayments = table<RecurringRow>((world) => {
  const [mara, tobias, startsOn] = [USERS.owner.id, USERS.admin.id, toApiDay(world.now().getTime() + DAY)];
  // prettier-ignore
  const sketches = [
    ["stopped", "ben_12", 9000, "Posters", "supplier", "month", 15, mara],
    ["paused", "ben_4", 18_000, "Stage management", "staff", "week", "friday", mara],
    ["active", "ben_1", 420_000, "Rent", "venue", "month", 1, mara],
    ["awaiting_approval", "ben_2", 65_000, "Sound system hire", "supplier", "month", 31, tobias],
  ] as const;
  return sketches.map(([status, beneficiaryId, amount, reference, purpose, every, day, createdBy], place) => {
    const order = { brandId: SEEDED.brandId, beneficiaryId, amount, currency: "GBP", reference, purpose, createdBy };
    const row: RecurringRow = {
      id: String(place + 1),
      version: 1,
      status,
      order,
      recipient: structuredClone(beneficiaryOf(world, order.brandId, order.beneficiaryId)),
      every,
      day,
      startsOn,
    };
    // Only the active row needs a timer now. The paused one gets its timer when it is resumed, and
    // the waiting one after its approval.
    if (status === "active") planNext(world, row);
    return row;
  });
});

/**
 * Shows nextOn only for active rows, because the field keeps its old value when a row is paused or
 * stopped.
 */
function toAnswer(world: World, row: RecurringRow) {
  // The name comes from the beneficiary as it is now, if it still exists, but the bank hint comes
  // from the stored copy, since that is the account planNext pays.
  const recipient = beneficiaries(world).find(row.order.beneficiaryId) ?? row.recipient;
  const actorOf = (id?: string) => [world.users.find(id)].map((user) => user && toActor(user))[0];
  const last = payments(world)
    .all(({ sourceId }) => sourceId === `recurring_${row.id}`)
    .at(-1);
  // A finished row whose last payment failed is shown as stopped, while the row itself stays
  // finished.
  const hasFailed = last?.status === "FAILED";
  return {
    id: row.id,
    version: row.version,
    status: hasFailed && row.status === "finished" ? "stopped" : row.status,
    last_failed_on: hasFailed ? toApiDay(last.createdAt) : null,
    beneficiary_id: row.order.beneficiaryId,
    recipient: { name: beneficiaryName(recipient), bank_hint: bankHintOf(row.recipient) },
    amount: toMoney(row.order),
    reference: row.order.reference,
    every: row.every,
    day: row.day,
    starts_on: row.startsOn,
    ends_on: row.endsOn,
    next_on: row.status === "active" ? row.nextOn : null,
    created_by: actorOf(row.order.createdBy),
    approved_by: actorOf(row.approvedBy),
  };
}

/**
 * Doubles as the list of known actions: the route answers 404 to a name that isn't a key here, and
 * 409 when the row's status isn't listed.
 */
const ALLOWED_FROM: Record<string, Status[]> = {
  approve: ["awaiting_approval"],
  decline: ["awaiting_approval"],
  pause: ["active"],
  resume: ["paused"],
  stop: ["setting_up", "active", "paused"],
};

type Sent = Record<
  "request_id" | "beneficiary_id" | "amount" | "currency" | "purpose" | "every" | "starts_on",
  string
> &
  Partial<Record<"pay_from_currency" | "reference" | "ends_on" | "event_id", string> & Pick<RecurringRow, "day">>;

function create(world: World, brandId: string, createdBy: string, sent: Sent): RecurringRow {
  const { every, day, starts_on: startsOn, ends_on: endsOn, reference = "Recurring payment", purpose } = sent;
  // The day has to be a number here: 31 passes, while the text "31" doesn't, since nextDayOf
  // compares it strictly with getUTCDate.
  const isMonthDay = typeof day === "number" && Number.isInteger(day) && day >= 1 && day <= 31;
  const isSchedule =
    every === "week" ? WEEKDAYS.includes(String(day)) : every === "month" ? isMonthDay : every === "once";
  refuseInvalid({
    day: !isSchedule && "Choose how often to pay",
    starts_on: !startsOn && "Choose the first day",
    ends_on: !!endsOn && endsOn < startsOn && "The last payment can't be before the first one",
    purpose: !PURPOSES.includes(purpose) && "Choose what this payment is for",
    reference: reference.length > TEXT_LIMITS.reference && "Use a shorter reference",
  });
  // Leaving out pay_from_currency means paying in the payment's own currency. The stored order has
  // no field for another one.
  if ((sent.pay_from_currency ?? sent.currency) !== sent.currency)
    throw bankRefusal(422, "PAY_FROM_UNSUPPORTED", "Recurring payments can't convert currency");
  const eventId = sent.event_id && bankEventOf(world, brandId, sent.event_id).id;
  const order = {
    ...readMoney(sent.amount, sent.currency),
    brandId,
    beneficiaryId: sent.beneficiary_id,
    reference,
    purpose,
    createdBy,
    eventId,
  };
  // payOn is given for this check only. The stored order leaves it out, because planNext places
  // each payment on its due day.
  checkPayment(world, { ...order, payOn: startsOn });
  const row = recurringPayments(world).create({
    version: 1,
    status: "awaiting_approval",
    order,
    recipient: structuredClone(beneficiaryOf(world, order.brandId, order.beneficiaryId)),
    every,
    day,
    startsOn,
    endsOn,
  });
  if (!paymentSettingsOf(world, brandId).approval.required) setUp(world, row);
  return row;
}

export function addRecurringRoutes({ app, world }: Api): void {
  app.get(RECURRING, (c) => {
    const { brand } = bankFor(c);
    const own = recurringPayments(world).all(({ order }) => order.brandId === brand.id);
    return c.json(bankPage(c, own.toReversed(), (row) => toAnswer(world, row)));
  });

  app.post(RECURRING, async (c) => {
    const { brand, user, account } = bankFor(c, "manage");
    requireSca(c, brand.id);
    const sent = await readAttributes<Sent>(c);
    const row = oncePerRequestId(c, sent, () => {
      refuseWhilePaused(account);
      return create(world, brand.id, user.id, sent);
    });
    return c.json({ item: toAnswer(world, row) }, 201);
  });

  app.post(`${RECURRING}/:paymentId/:action`, async (c) => {
    const bank = bankFor(c, "manage");
    const { brand, user, account } = bank;
    const { paymentId, action } = c.req.param();
    const row = recurringPayments(world).find(paymentId);
    // A row of another brand gets the same answer as one that doesn't exist.
    if (row?.order.brandId !== brand.id || !Object.hasOwn(ALLOWED_FROM, action))
      throw bankRefusal(404, "RECURRING_PAYMENT_NOT_FOUND", "This recurring payment doesn't exist");
    checkVersion((await readAttributes(c)).expected_version, toAnswer(world, row));
    if (!ALLOWED_FROM[action]!.includes(row.status))
      throw bankRefusal(409, "INVALID_CHANGE", "It can't be changed that way now", toAnswer(world, row));
    if (action === "approve") checkSecondPerson(bank, row.order.createdBy);
    // These two actions can lead to money leaving, so they need unpaused payments and a recipient
    // account that still passes, checked on the stored copy. Pausing, stopping and declining skip
    // this and work while payments are held back.
    if (action === "approve" || action === "resume") {
      refuseWhilePaused(account);
      checkAccount(world, { ...row.order, account: toAccount(row.recipient) });
    }
    // Comes after the other checks and before the first change, so a refusal up to here leaves the
    // row untouched.
    requireSca(c, brand.id);
    row.version += 1;
    // setUp and planNext set the status themselves. Resuming can end in "finished" if no day is
    // left before endsOn.
    if (action === "approve") setUp(world, Object.assign(row, { approvedBy: user.id }));
    else if (action === "resume") planNext(world, row);
    else row.status = action === "pause" ? "paused" : action === "stop" ? "stopped" : "declined";
    return c.json({ item: toAnswer(world, row) });
  });
}
