// What the seeded account has done since it was opened. It is made when its money is first asked for.
import { DAY, HOUR, MINUTE } from "../clock.ts";
import { chanceOf } from "../sales/chance.ts";
import { mainCurrencyOf, takingsOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { depositOf, showInvoice, traders } from "../site/traders.ts";
import { fromApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { SEEDED } from "./account.ts";
import { payoutDueAt } from "./bank-events.ts";
import type { Entry } from "./ledger.ts";
import { draftPayment, entryOf, PAYMENT_TAKES, type PaymentRow } from "./payment-record.ts";
import { exchange } from "./rates.ts";
import { seedBeneficiaries } from "./seed-beneficiaries.ts";

type PastEntry = Entry & { at: number };

/** From the day of opening, which is 0, to yesterday. */
const daysOf = (every: number, first: number) =>
  Array.from({ length: Math.ceil((SEEDED.days - first) / every) }, (_, count) => first + count * every);

/**
 * Days are whole UTC days, and day `SEEDED.days` is the one on which the world started, so the
 * last day of `daysOf` is yesterday. The hour may be a fraction: 10.5 is half past ten.
 */
const momentOf = (world: World, day: number, hour: number) =>
  (Math.floor(world.startedAt.getTime() / DAY) - SEEDED.days + day) * DAY + Math.round(hour * HOUR);

// prettier-ignore
const REGULARS: [recipient: string, every: number, first: number, least: number, most: number, reference: string, purpose: string][] = [
  ["ben_1", 30, 3, 420_000, 420_000, "Rent", "venue"],
  ["ben_2", 14, 5, 60_000, 180_000, "Sound and light", "supplier"],
  ["ben_3", 90, 40, 250_000, 400_000, "Performance fee", "performer"],
  ["ben_4", 7, 6, 18_000, 42_000, "Stage management", "staff"],
  ["ben_5", 45, 20, 90_000, 220_000, "Artist fee", "performer"],
  ["ben_6", 75, 33, 120_000, 260_000, "Artist fee", "performer"],
  ["ben_7", 200, 150, 80_000, 140_000, "Stage hire", "venue"],
];

/**
 * The list of payments and the ledger each call this for themselves, and they must come to the
 * same amounts and times. The order of the draws is therefore part of the data: one draw more
 * shifts those that follow it.
 */
export function seedPayments(world: World): PaymentRow[] {
  const chance = chanceOf(2501);
  const recipients = seedBeneficiaries(world);
  const drafts = REGULARS.flatMap(([beneficiaryId, every, first, least, most, reference, purpose]) => {
    const recipient = recipients.find(({ id }) => id === beneficiaryId)!;
    const currency = recipient.beneficiary.bank_details.account_currency!;
    return daysOf(every, first).map((day) => {
      // Rounds to the nearest 500, so a draw of 61,740 becomes 61,500.
      const amount = Math.round(chance.between(least, most) / 500) * 500;
      const createdBy = chance.mostlyFirst([USERS.owner.id, USERS.admin.id]);
      const order = { brandId: SEEDED.brandId, beneficiaryId, amount, currency, reference, purpose, createdBy };
      return draftPayment({ ...order, reason: reference }, recipient, momentOf(world, day, 10 + chance.next() * 6));
    });
  });
  // The drafts come grouped by recipient, so they are sorted before they are numbered; the ids
  // then rise with time, from 1.
  return drafts
    .toSorted((a, b) => a.createdAt - b.createdAt)
    .map((draft, place) => ({
      ...draft,
      id: String(place + 1),
      status: "PAID",
      paidAt: draft.createdAt + PAYMENT_TAKES,
    }));
}

/** Where the brand's cards are used, with the category's code and the most that is spent there at once. */
export const MERCHANTS = [
  { name: "Harbour Wholesale", category: "5411", most: 24_000 },
  { name: "Redcliffe Fuel", category: "5541", most: 9000 },
  { name: "The Corner Kitchen", category: "5812", most: 7000 },
  { name: "Westline Rail", category: "4112", most: 16_000 },
  { name: "Stagehand Supplies", category: "5251", most: 12_000 },
  { name: "Billboard Online", category: "7311", most: 20_000 },
  { name: "Anchor Hotel", category: "7011", most: 28_000 },
];

/** Oldest first. */
export function seededEntries(world: World): PastEntry[] {
  // The payments draw from a `chance` of their own, so more draws here don't alter them.
  const chance = chanceOf(2502);
  // The money leaves the account when the payment is made, not at its later `paidAt`.
  const entries: PastEntry[] = seedPayments(world).map((payment) => ({ ...entryOf(payment), at: payment.createdAt }));
  const add = (at: number, type: Entry["type"], amount: number, currency: string, description: string, more = {}) =>
    entries.push({ at, type, amount, currency, description, ...more });

  // The opening deposit is on day 0, ahead of the first bar takings on day 1 and the first rent on
  // day 3.
  add(momentOf(world, 0, 9), "deposit", 2_500_000, "GBP", "Lantern Hall Ltd");
  for (const day of daysOf(1, 1)) {
    add(momentOf(world, day, 6), "deposit", chance.between(35_000, 140_000), "GBP", "Bar takings");
    for (let count = chance.between(2, 6); count > 0; count -= 1) {
      const { name, most } = chance.mostlyFirst(MERCHANTS);
      const at = momentOf(world, day, 8 + chance.next() * 14);
      // Day and count together make the id unique, as in `txn_12_3`. The count says nothing of the
      // order within the day, since the hour is drawn separately.
      add(at, "card", -chance.between(400, most), "GBP", name, { sourceId: `txn_${day}_${count}` });
    }
  }
  for (const day of daysOf(30, 29)) add(momentOf(world, day, 5), "fee", -2500, "GBP", "Account fee");
  // The draw is of tens of thousands, so that hires come to round sums: 8 gives 80,000.
  for (const day of daysOf(21, 10))
    add(momentOf(world, day, 11), "deposit", chance.between(8, 22) * 10_000, "GBP", "Hall hire", {
      sourceId: "link_1",
    });

  // Each currency is bought shortly before the payments that need it and at the same interval:
  // euros on day 18 for `ben_5` on day 20, dollars on day 30 for `ben_6` on day 33, yen on day 148
  // for `ben_7` on day 150. Change these together with `REGULARS`.
  const conversions = [
    ...daysOf(45, 18).map((day) => [day, "EUR", 200_000] as const),
    ...daysOf(75, 30).map((day) => [day, "USD", 220_000] as const),
    ...daysOf(200, 148).map((day) => [day, "JPY", 80_000] as const),
  ];
  for (const [day, to, amount] of conversions) {
    const { sell, buy } = exchange("GBP", to, "sell", amount);
    // Both halves get the same time and source, such as `fx_18_EUR`, which is what ties the money
    // sold to the money bought.
    const [at, source] = [momentOf(world, day, 9), { sourceId: `fx_${day}_${to}` }];
    add(at, "conversion", -sell.amount, "GBP", `GBP to ${to}`, source);
    add(at, "conversion", buy.amount, to, `GBP to ${to}`, source);
  }

  for (const event of world.events.all(({ ownerId }) => ownerId === SEEDED.brandId)) {
    const at = payoutDueAt(event);
    // Passes over an event whose takings weren't remitted or have no due time, and a payout due
    // later than a minute before the world started.
    if (!event.flagFundsRemitted || !at || at > world.startedAt.getTime() - MINUTE) continue;
    const currency = mainCurrencyOf(event);
    const takings = takingsOf(salesOf(world, event.id).orders, currency);
    add(at, "deposit", takings, currency, `Ticket sales: ${event.displayName}`, { eventId: event.id });
  }
  // A trader whose event can't be found has no owner to compare, and is left out.
  for (const trader of traders(world).all(({ eventId }) => world.events.find(eventId)?.ownerId === SEEDED.brandId))
    for (const invoice of trader.invoices) {
      const at = fromApiTime(showInvoice(invoice).paid_at ?? "");
      // The time is set after the spread, so it holds whatever `depositOf` returns.
      if (at < world.startedAt.getTime()) entries.push({ ...depositOf(trader, invoice), at });
    }
  // The entries were added kind by kind, so they come into order of time only here.
  return entries.toSorted((a, b) => a.at - b.at);
}
