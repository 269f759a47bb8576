// What a brand bills its own customers with.
import { DAY } from "../clock.ts";
import { sum } from "../rows.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { SEEDED } from "./account.ts";
import { toMoney } from "./money.ts";

/**
 * Names in snake case go out to clients as they stand; `brandId` is for ownership checks and is
 * taken out of the answers.
 */
export interface Owned {
  id: string;
  brandId: string;
  created_at: string;
}

interface CustomerRow extends Owned {
  type: string;
  name: string;
  email?: string | null;
  phone_number?: string | null;
}

interface ProductRow extends Owned {
  name: string;
  description?: string | null;
  unit?: string | null;
}

/** In minor units. A flat price is charged once, whatever the quantity. */
interface Charge {
  amount: number;
  isFlat?: boolean;
}

export interface PriceRow extends Owned, Charge {
  product_id: string;
  currency: string;
  active: boolean;
}

/**
 * The inherited amount is the price of one unit, or the whole price if flat. It isn't the line's
 * total, which `lineTotal` works out.
 */
export interface Line extends Charge {
  id: string;
  description: string;
  quantity: number;
}

export interface InvoiceRow extends Owned {
  /**
   * Payment isn't a status: a paid invoice stays "FINALIZED" and gets a `paid_at`.
   */
  status: "DRAFT" | "FINALIZED" | "VOIDED";
  billing_customer_id: string;
  currency: string;
  collection_method: string;
  lines: Line[];
  memo?: string | null;
  days_until_due?: number | null;
  due_at?: string | null;
  /** The number and the token of the payer's page come with finalising. */
  number?: string;
  token?: string;
  paid_at?: string;
}

/**
 * Dates count back from the start of the world, so seeded rows have the same age whenever it is
 * started.
 */
const owned = (world: World, id: string, daysAgo = 90): Owned => ({
  id,
  brandId: SEEDED.brandId,
  created_at: toIso(world.startedAt.getTime() - daysAgo * DAY),
});

export const billingCustomers = table<CustomerRow>((world) => [
  { ...owned(world, "cus_1"), type: "BUSINESS", name: "Severn Brewery", email: "accounts@severnbrewery.example" },
  { ...owned(world, "cus_2", 70), type: "BUSINESS", name: "Harbour Film Club", email: "hello@harbourfilm.example" },
  { ...owned(world, "cus_3", 30), type: "INDIVIDUAL", name: "Priya Nair", phone_number: "+44 7700 900314" },
]);

export const products = table<ProductRow>((world) => [
  {
    ...owned(world, "prd_1"),
    name: "Main hall hire",
    description: "With house lights and a duty manager",
    unit: "day",
  },
  { ...owned(world, "prd_2"), name: "Sound engineer", unit: "hour" },
]);

/**
 * Amounts are in pence: 120_000 is 1,200.00 for a day of the hall, 3500 is 35.00 for an hour of
 * the engineer.
 */
export const prices = table<PriceRow>((world) => [
  { ...owned(world, "pri_1"), product_id: "prd_1", currency: "GBP", amount: 120_000, active: true },
  { ...owned(world, "pri_2"), product_id: "prd_2", currency: "GBP", amount: 3500, active: true },
]);

export const invoices = table<InvoiceRow>((world) => {
  // Positive days lie after the start of the world, negative ones before it.
  const day = (days: number) => toIso(world.startedAt.getTime() + days * DAY);
  // `more` is spread last and so overrides the defaults. Invoice 3 is 10 days old, goes to cus_1
  // and falls due in 20 days. Its engineer line has 6 hours, so it totals 120_000 + 6 * 3500 =
  // 141_000.
  const invoice = (place: number, daysAgo: number, more: Partial<InvoiceRow>): InvoiceRow => ({
    ...owned(world, `inv_${place}`, daysAgo),
    status: "FINALIZED",
    billing_customer_id: `cus_${(place % 3) + 1}`,
    currency: "GBP",
    collection_method: "CHARGE_ON_CHECKOUT",
    number: `INV-000${place}`,
    due_at: day(30 - daysAgo),
    lines: [
      { id: "1", description: "Main hall hire", quantity: 1, amount: 120_000 },
      { id: "2", description: "Sound engineer", quantity: 2 * place, amount: 3500 },
    ],
    ...more,
  });
  // One invoice for each situation: paid, voided, awaiting payment and draft. The draft sets
  // `number` to undefined explicitly, because the default would otherwise give it one.
  return [
    invoice(1, 60, { collection_method: "OUT_OF_BAND", paid_at: day(-41) }),
    invoice(2, 25, { status: "VOIDED" }),
    invoice(3, 10, { token: crypto.randomUUID(), memo: "Winter tasting evening" }),
    invoice(4, 2, { status: "DRAFT", number: undefined, due_at: null, days_until_due: 14 }),
  ];
});

/**
 * A quantity of 4 at 3500 gives 14_000, but stays 3500 if the price is flat.
 */
export const lineTotal = ({ amount, isFlat, quantity }: Line): number => (isFlat ? amount : amount * quantity);
export const invoiceTotal = ({ lines }: InvoiceRow): number => sum(lines, lineTotal);
/**
 * Drafts and voided invoices are never awaiting payment, whether or not they have a `paid_at`.
 */
export const awaitsPayment = (invoice: InvoiceRow): boolean => invoice.status === "FINALIZED" && !invoice.paid_at;

/**
 * The name of the key tells the client how the price works: 3500 per unit becomes a `unit_amount`
 * of 35.00.
 */
export const toCharge = ({ amount, isFlat }: Charge, currency: string) => ({
  [isFlat ? "flat_amount" : "unit_amount"]: toMoney({ amount, currency }).amount,
});

export const payerAddress = (world: World, token: string): string => `${world.origin}/_outside/bank/invoices/${token}`;

export function toInvoiceAnswer(world: World, row: InvoiceRow) {
  // The token leaves only as part of `hosted_url`, which is null without one. Lines are left out
  // as well, so a caller that wants them has to add them.
  const { brandId: _brandId, lines: _lines, token, ...invoice } = row;
  return {
    ...invoice,
    payment_status: row.paid_at ? "PAID" : "UNPAID",
    total_amount: toMoney({ amount: invoiceTotal(row), currency: row.currency }).amount,
    hosted_url: token ? payerAddress(world, token) : null,
  };
}

type NewInvoice = Pick<InvoiceRow, "brandId" | "billing_customer_id" | "currency"> & Partial<InvoiceRow>;

/**
 * `values` comes last, so a caller can replace any default, such as the draft status or the empty
 * lines.
 */
export const createInvoice = (world: World, values: NewInvoice): InvoiceRow =>
  invoices(world).create({
    status: "DRAFT",
    collection_method: "CHARGE_ON_CHECKOUT",
    lines: [],
    created_at: toIso(world.now()),
    ...values,
  });
