// An event's sales figures, section by section. Their amounts are decimals in major units, of the currency asked for
// or else of the event's own, and null where the server keeps them from the reader.
import { numberOrNull } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord, readText, toFiniteNumber, toNumberOr } from "@/kernel/api/loose-values";
import {
  contentOf,
  field,
  moment,
  number,
  optional,
  parse,
  record,
  text,
  type Infer,
  type Schema,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * A schema for a list of records. Empty places are left out before parsing: a record, null and
 * another record give two rows.
 */
const rows = <Row>(of: Schema<Row>) => field((sent) => readList(sent).flatMap((row) => (row ? [parse(of, row)] : [])));

/** Records that come as the members of an object, each with its key as `id`. */
const keyed = <Row>(of: Schema<Row>, sent: unknown) =>
  Object.entries(readRecord(sent)).map(([id, row]) => ({ ...parse(of, row), id }));

/**
 * Cuts a date with a time down to its day, "2027-03-01 14:05:00" to "2027-03-01". A value that
 * can't be read as text becomes "".
 */
const day = field((sent) => readText(sent)?.slice(0, 10) ?? "");

/** One order line. Read by hand, since an arena sends tens of thousands of them. */
const readSalesRow = (sent: Record<string, unknown>) => ({
  orderDate: readText(sent.order_date)?.slice(0, 10) ?? "",
  orderDatetime: readText(sent.order_datetime) ?? "",
  quantity: Math.trunc(toNumberOr(sent.quantity)),
  income: toFiniteNumber(sent.income),
  grossIncome: toFiniteNumber(sent.grossIncome),
  currency: readText(sent.currency) ?? "",
  boxOfficePayment: toNumberOr(sent.boxOfficePayment),
});
export type SalesRow = ReturnType<typeof readSalesRow>;

/**
 * Counts are plain numbers, but amounts may be null, so that a withheld amount stays distinct from
 * a real 0. Code that adds them up has to deal with null. The schema and its type share one name,
 * which TypeScript allows because values and types are looked up separately.
 */
export const ReleaseBreakdownRow = record({
  optionMatrixRecordId: text,
  releaseType: text,
  slotGroupId: text,
  slotGroupName: text,
  orderDate: day,
  cost: numberOrNull,
  numSales: number,
  income: numberOrNull,
  totalGuestRevenue: numberOrNull,
  grossIncome: numberOrNull,
  depositPercent: number,
  currentDeposit: numberOrNull,
  pendingToPay: numberOrNull,
});
export type ReleaseBreakdownRow = Infer<typeof ReleaseBreakdownRow>;

export const AddOnBreakdownRow = record({
  name: text,
  group: text,
  orderDate: day,
  cost: numberOrNull,
  price: numberOrNull,
  numSales: number,
  refundedAmount: numberOrNull,
  netRevenue: numberOrNull,
  grossRevenue: numberOrNull,
  currency: text,
});
export type AddOnBreakdownRow = Infer<typeof AddOnBreakdownRow>;

/**
 * Spread into the rows for promo codes, ticket types and box office users, so a change here
 * reaches all three.
 */
const figures = { orders: number, quantity: number, revenue: numberOrNull, grossRevenue: numberOrNull };

export const PromoCodeSalesRow = record({ code: text, discount: numberOrNull, currency: text, ...figures });
export type PromoCodeSalesRow = Infer<typeof PromoCodeSalesRow>;

/** What a promoter or an alternative view has sold of one ticket type. */
const SalesLine = record({
  ...figures,
  ticketTypeName: text,
  groupName: text,
  guestRevenue: numberOrNull,
  pendingToPay: numberOrNull,
  refundedAmount: numberOrNull,
  freeQuantity: number,
  ownOrderQuantity: number,
});
export type SalesLine = Infer<typeof SalesLine>;

/**
 * Has no `id` of its own: these users come as the members of an object, and `keyed` adds the key
 * after parsing.
 */
const BoxOfficeSalesUser = record({
  name: text,
  cash: numberOrNull,
  card: numberOrNull,
  cardReader: numberOrNull,
  ...figures,
});
/**
 * The sales are a list within the record, so a promoter's empty lines are dropped by `rows` as
 * well.
 */
const Promoter = record({ name: text, email: text, sales: rows(SalesLine) });
const Rsvp = record({ firstName: text, lastName: text, email: text, date: moment });

/**
 * Each key is used twice: it is sent as the section's name, and it picks the member of the answer
 * to read. It therefore has to match the server's spelling exactly. Each schema here yields a
 * list, which `SectionRow` relies on to find the type of a row. A new section needs only an entry
 * here, and its types follow.
 */
const SECTIONS = {
  sales: field((sent) => readList(sent).map((row) => readSalesRow(readRecord(row)))),
  release_breakdown: rows(ReleaseBreakdownRow),
  add_on_breakdown: rows(AddOnBreakdownRow),
  box_office_sales: field((sent) => keyed(BoxOfficeSalesUser, readRecord(sent).users)),
  charges: rows(record({ shortDescription: text, quantity: number, netAmount: numberOrNull })),
  carts: rows(record({ customer: text, ticketType: text })),
  waiting_list: rows(record({ name: text, email: text, item: text, quantity: number, date: moment })),
  resale: rows(record({ ticketType: text, listed: number, resold: number })),
  payment_plans: rows(record({ orderDate: day, quantity: number, income: numberOrNull, expectedIncome: numberOrNull })),
  promo_code_sales: rows(PromoCodeSalesRow),
  promoters: field((sent) => keyed(Promoter, sent)),
  alternative_views: rows(record({ id: text, name: text, description: text, sales: rows(SalesLine) })),
  password_sales: rows(
    record({
      ticketType: text,
      password: text,
      cost: numberOrNull,
      price: numberOrNull,
      numSales: number,
      refundedAmount: numberOrNull,
    }),
  ),
  pre_registration: rows(
    record({
      preregId: text,
      name: text,
      date: day,
      quantity: number,
      points: number,
      dataCapture: rows(record({ name: text, value: text })),
    }),
  ),
};

export type PerformanceSection = keyof typeof SECTIONS;
/**
 * Takes the section's list type and then its element, so `SectionRow<"sales">` is the same shape
 * as `SalesRow`.
 */
export type SectionRow<Name extends PerformanceSection> = Infer<(typeof SECTIONS)[Name]>[number];

export interface SectionRequest {
  /** Only the orders in this currency; without it all orders, in the event's own. */
  currency?: string | null;
  /**
   * Further filters by name: { promoter: "7" } is sent as "filters[promoter]" with the value "7".
   */
  extras?: Record<string, string>;
}

/**
 * Also used by the performance page to tell whether figures are being fetched, so that the path is
 * written in one place.
 */
export const performancePath = (eventId: string) => `events/${eventId}/relationships/performance/`;

/**
 * The common way to ask for performance figures. The path stays the same for an event; the params
 * tell the sections, currencies and filters apart, and `of` reads the whole answer.
 */
function performanceQuery<Value>(eventId: string, section: string, of: Schema<Value>, request: SectionRequest = {}) {
  const { currency, extras = {} } = request;
  // The currency is sent both as a filter on the orders and as an option for the figures. When it
  // is null, missing or empty, spreading it adds nothing and neither param is sent. The extras
  // come last, so one named "currency" would replace the filter but not the option.
  const params = {
    section,
    "options[group_by]": "datetime",
    ...(currency && { "filters[currency]": currency, "options[currency]": currency }),
    ...Object.fromEntries(Object.entries(extras).map(([name, value]) => [`filters[${name}]`, value])),
  };
  return recordQuery({ path: performancePath(eventId), params, of });
}

/** The rows of one section. */
export const sectionQuery = <Name extends PerformanceSection>(eventId: string, name: Name, request?: SectionRequest) =>
  performanceQuery(
    eventId,
    name,
    field((answer) => parse<unknown>(SECTIONS[name], readRecord(answer)[name]) as SectionRow<Name>[]),
    request,
  );

/**
 * One request asks for both lists, with the names joined by "|" in the section, and the answer
 * holds a member for each.
 */
const Rsvps = record({ vlRsvp: rows(Rsvp), rsvp: rows(Rsvp) });

/** The partner domain's answers, then the event's own. */
export const rsvpsQuery = (eventId: string) =>
  performanceQuery(
    eventId,
    "vlRsvp|rsvp",
    field((answer) => {
      const { vlRsvp, rsvp } = parse(Rsvps, answer);
      // Trimming removes the space that is left when one of the names is empty: "" and "Lee" give
      // "Lee", and two empty names give "".
      return [...vlRsvp, ...rsvp].map((row) => ({ ...row, fullName: `${row.firstName} ${row.lastName}`.trim() }));
    }),
  );

/**
 * Unlike in `sectionQuery`, the totals are read from the answer itself and not from a member named
 * after the section.
 */
export const refundTotalsQuery = (eventId: string, request?: SectionRequest) =>
  performanceQuery(
    eventId,
    "ticket_refunds_count",
    record({ ticketRefundsCount: number, ticketRefundsAmount: numberOrNull }),
    request,
  );

/**
 * The statistics may be missing, in which case `fetchRebates` gives 0. A request that fails is not
 * caught there, so the caller sees the rejection and not a 0.
 */
const Referrals = record({ statistics: optional(record({ refundsDue: number })) });

/** What the referral programme owes its referrers. */
export async function fetchRebates(eventId: string): Promise<number> {
  const { data } = await apiClient.get<unknown>(`events/${eventId}/relationships/referrals/`);
  return parse(Referrals, contentOf(data)).statistics?.refundsDue ?? 0;
}

/**
 * The request has no body; the undefined holds its place so that `attempt` arrives as the third
 * argument. The result may be undefined too, so check it before reading the message.
 */
export const resendAllPromoterLinks = async (eventId: string, attempt: Attempt) =>
  (
    await apiClient.post<{ message?: string } | undefined>(
      `events/${eventId}/promoters/resend-links`,
      undefined,
      attempt,
    )
  ).data;
