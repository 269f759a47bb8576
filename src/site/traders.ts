import { textOr } from "@/kernel/api/fallback-fields";
import {
  field,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { runsOutBeforeEnd } from "@/kernel/events/event-time";
import { collection } from "@/workspace/collection";

export const TradeFee = record({
  id,
  /** A pitch's, or that of something booked beside it. */
  kind: oneOf("pitch", "extra"),
  name: text,
  priceCents: number,
  /** What is paid first, if anything is. */
  depositCents: optional(number),
  /** What the event gets of the takings, in percent, and the bounds of that. */
  sharePercent: optional(number),
  shareMinCents: optional(number),
  shareMaxCents: optional(number),
  currency: text,
  version: number,
});
export type TradeFee = Infer<typeof TradeFee>;

const TraderExtra = record({ name: text, priceCents: number, quantity: number, currency: text });

/** One application of a trader who asked for several dates of a series. */
const SeriesDate = record({
  salesVendorId: id,
  eventId: id,
  eventName: text,
  date: text,
  pitchCode: optional(text),
  status: textOr("applied"),
  nextDecisions: list(text),
});
export type SeriesDate = Infer<typeof SeriesDate>;

export const TraderInvoiceLine = record({
  id: optional(id),
  /** "fees", "deposit", "balance" or "sales_share". */
  purpose: textOr("fees"),
  invoiceNumber: text,
  status: textOr("open"),
  amountCents: optional(number),
  currency: text,
  dueDate: optional(text),
  paidAt: optional(text),
  /** Where the trader pays; only their own page has it. */
  payUrl: optional(text),
});
export type TraderInvoiceLine = Infer<typeof TraderInvoiceLine>;

const ListedPaper = record({
  /** One that is only asked for may have none. */
  id: optional(id),
  label: text,
  filename: optional(text),
  /** "missing", "received" or "checked". */
  status: text,
  expiresOn: optional(text),
  /** "orin" for a date that Orin has read in the file. */
  expirySource: optional(text),
});
/** One without a status is there once it has a file. */
export const Paper = field((value) => {
  const paper = parse(ListedPaper, value);
  return { ...paper, status: paper.status || (paper.filename ? "received" : "missing") };
});
export type Paper = Infer<typeof Paper>;

const Trader = record({
  id,
  businessName: text,
  /** "food", "drink", "market" or "sponsor". */
  kind: textOr("other"),
  offering: text,
  status: textOr("applied"),
  contactName: optional(text),
  email: optional(text),
  phone: optional(text),
  website: optional(text),
  powerAmps: optional(number),
  needsWater: flag,
  /** Of the pitch that the trader has been given. */
  pitchCode: optional(text),
  pitchFee: optional(TradeFee),
  extras: list(TraderExtra),
  invoices: list(TraderInvoiceLine),
  payment: textOr("none"),
  paperwork: list(Paper),
  /** How well the application fits the event. */
  orin: optional(record({ fit: text, reasons: list(text) })),
  /** Where the site map puts the trader. */
  placement: optional(record({ mapItem: optional(record({ name: text })), zone: optional(record({ name: text })) })),
  staffAllowance: optional(number),
  staff: list(record({ name: text })),
  company: optional(record({ id, name: text })),
  seriesDates: list(SeriesDate),
  /** To the organiser's own questions. */
  answers: list(record({ question: text, answer: text })),
  /** What the pitch must have, in the trader's own words. */
  pitchNeeds: optional(text),
  photos: list(record({ id, filename: text, url: text })),
  /** What they have entered on their own page. */
  ...whereSent({ products: list(record({ id, name: text, priceCents: optional(number) })) }),
  loadIn: optional(record({ startsAt: text, endsAt: text, label: optional(text) })),
  vehicles: list(record({ id, vehicle: text, plate: optional(text) })),
  acceptedTerms: optional(record({ by: text, at: text })),
  /** Their own page, while its link works. */
  page: optional(record({ openedAt: optional(text) })),
  version: number,
});
export type Trader = Infer<typeof Trader>;

/** Everybody who trades at the event, or has asked to. The server calls them sales vendors. */
export const traders = collection({
  path: "sales-vendors",
  kind: "sales_vendor",
  follows: ["sales_vendor"],
  of: Trader,
  toBody: (trader) => ({
    business_name: trader.businessName,
    kind: trader.kind,
    offering: trader.offering,
    contact_name: trader.contactName || null,
    email: trader.email || null,
    phone: trader.phone || null,
    website: trader.website || null,
    power_amps: trader.powerAmps,
    needs_water: trader.needsWater,
    pitch_fee_id: toServerId(trader.pitchFee?.id),
    organisation_id: toServerId(trader.company?.id),
  }),
  label: "eventManagement:records.salesVendor",
  errors: "eventVendors",
  nameOf: ({ businessName }) => businessName,
});

export const searchedTexts = ({ businessName, offering, pitchCode, contactName, email, phone }: Trader) => [
  businessName,
  offering,
  pitchCode,
  contactName,
  email,
  phone,
];

/** Nobody where two have the name. */
export function onlyTraderNamed(name: string, among: readonly Trader[]): Trader | undefined {
  const [found, another] = among.filter(({ businessName }) => businessName === name);
  return another ? undefined : found;
}

/** Accepted: from then on a trader has a pitch, papers and payments. */
export const isTrading = ({ status }: Pick<Trader, "status">): boolean =>
  ["approved", "confirmed", "on_site", "settled"].includes(status);

type SentPaper = Pick<Paper, "label" | "status" | "expiresOn">;

/** "runsOut" for one that no longer holds when the event ends, or else its status. */
export const stateOfPaper = ({ status, expiresOn }: SentPaper, endDate = ""): string =>
  status !== "missing" && expiresOn && runsOutBeforeEnd(expiresOn, { endDate }) ? "runsOut" : status;

/** What a trader still has to send: also a newer one for each that runs out before the event ends. */
export function papersToChase<Each extends SentPaper>(papers: readonly Each[], endDate?: string): Each[] {
  const isOwed = (paper: Each) => /^(missing|runsOut)$/.test(stateOfPaper(paper, endDate));
  const settled = new Set(papers.flatMap((paper) => (isOwed(paper) ? [] : paper.label)));
  const owed = papers.filter((paper) => isOwed(paper) && !settled.has(paper.label));
  return owed.filter(({ label }, place) => owed.findIndex((each) => each.label === label) === place);
}

interface Amount {
  amount: number;
  currency: string;
}

interface PaymentDue extends Amount {
  purpose: "deposit" | "fees";
  /** Extras in other currencies, which one invoice can't hold. */
  others: Amount[];
}

type Charged = Pick<Trader, "pitchFee" | "extras" | "invoices">;

/** The pitch fee and the extras, by currency. */
function feesOf({ pitchFee, extras }: Charged): Map<string, number> {
  const totals = new Map(pitchFee ? [[pitchFee.currency, pitchFee.priceCents]] : []);
  for (const { priceCents, quantity, currency } of extras)
    totals.set(currency, (totals.get(currency) ?? 0) + priceCents * quantity);
  return totals;
}

const amountIn = (invoices: readonly TraderInvoiceLine[], currency: string): number =>
  invoices.reduce((sum, each) => sum + (each.currency === currency ? (each.amountCents ?? 0) : 0), 0);
const isForFees = ({ purpose }: TraderInvoiceLine): boolean => purpose !== "sales_share";

/** Once more than a deposit was invoiced, the fees are what the invoices say, whatever they have become since. */
const isInvoiced = (invoices: readonly TraderInvoiceLine[]): boolean =>
  invoices.some((each) => isForFees(each) && each.purpose !== "deposit");

/** What the event gets from a trader, by currency, and what of it is paid. Whoever has left has paid what they have paid. */
export function traderIncome(trader: Charged & Pick<Trader, "status">) {
  const paid = trader.invoices.filter(({ status }) => status === "paid");
  const standing = isTrading(trader) ? trader.invoices.filter(({ status }) => status !== "void") : paid;
  const fees = isTrading(trader) && !isInvoiced(standing) ? feesOf(trader) : new Map<string, number>();
  return [...new Set([...fees.keys(), ...standing.map(({ currency }) => currency)])].map((currency) => {
    const invoiced = amountIn(standing.filter(isForFees), currency);
    const shares = amountIn(standing, currency) - invoiced;
    const amountCents = Math.max(fees.get(currency) ?? 0, invoiced) + shares;
    return { currency, amountCents, paidCents: amountIn(paid, currency) };
  });
}

/** What a trader has paid beyond their fees, which may have become smaller since, or those of another pitch. */
export const paidBeyondFees = (trader: Charged): Amount[] => {
  const paid = trader.invoices.filter((invoice) => invoice.status === "paid" && isForFees(invoice));
  const fees = feesOf(trader);
  return [...new Set(paid.map(({ currency }) => currency))]
    .map((currency) => ({ currency, amount: amountIn(paid, currency) - (fees.get(currency) ?? 0) }))
    .filter(({ amount }) => amount > 0);
};

/** What a trader is to be invoiced for next; nothing while an invoice for their fees stands. */
export function traderPaymentDue(trader: Charged): PaymentDue | null {
  const { pitchFee, invoices } = trader;
  if (invoices.some((invoice) => isForFees(invoice) && invoice.status !== "void")) return null;
  if (pitchFee?.depositCents && pitchFee.depositCents > 0) {
    const { depositCents, priceCents, currency } = pitchFee;
    return { purpose: "deposit", amount: Math.min(depositCents, priceCents), currency, others: [] };
  }
  const [due, ...others] = [...feesOf(trader)].flatMap(([currency, amount]) =>
    amount > 0 ? { amount, currency } : [],
  );
  return due ? { purpose: "fees", ...due, others } : null;
}
