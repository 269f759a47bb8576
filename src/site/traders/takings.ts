/*
 * Fetches the sales that traders declare for an event and the invoices raised for them, works out
 * the event's share, and sends the organiser's decisions back. Answers are read through the record
 * schemas, and their inferred types are what the calculations and actions take. The list, the
 * single record and one trader's list are read under the same path that the actions write to, so a
 * write can name that path, the invoices and the vendors as what to refresh. Money is in cents,
 * with its currency kept beside it.
 */
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { TraderInvoiceLine, type TradeFee, type Trader } from "../traders";
import { useToldByEmail, wasEmailSent } from "./useToldByEmail";
import { useTraderLabels } from "../useTraderLabels";

/**
 * The spread comes first, so the keys named here replace any of the same name in the invoice line.
 */
const TraderInvoice = record({ ...TraderInvoiceLine.fields, id, salesVendorId: id, businessName: text });
export type TraderInvoice = Infer<typeof TraderInvoice>;

export const InvoiceTotals = list(record({ currency: text, paidCents: number, unpaidCents: number }));

export const traderInvoicesQuery = (eventId: string) =>
  pagedQuery({
    path: `event/${eventId}/trader-invoices`,
    of: TraderInvoice,
    meta: { follows: ["sales_vendor"] },
  });

const Reading = record(
  {
    /** "matches", "differs", "unclear", "reading" or "failed". */
    state: textOr("failed"),
    totalCents: optional(number),
    /** The days of sale that the reports name. */
    from: optional(text),
    to: optional(text),
  },
  { otherNames: { state: "status" } },
);

/**
 * `version` goes back to the server as `expected_version` when takings are accepted, queried, read
 * again or invoiced, so pass a record on with the version it was read with.
 */
const TraderTakings = record({
  id,
  salesVendorId: optional(id),
  businessName: text,
  /** "trader" or "organiser". */
  source: textOr("trader"),
  byName: optional(text),
  createdAt: text,
  /** Till and card reports. */
  evidence: list(record({ id: optional(id), filename: text })),
  grossCents: number,
  cardCents: optional(number),
  cashCents: optional(number),
  currency: text,
  /** The event's share; null where the pitch fee takes none. */
  feeCents: optional(number),
  feeCurrency: optional(text),
  note: optional(text),
  queryNote: optional(text),
  reading: optional(Reading),
  status: textOr("submitted"),
  invoiceId: optional(id),
  version: number,
});
export type TraderTakings = Infer<typeof TraderTakings>;

const pathOf = (eventId: string) => `event/${eventId}/trader-takings`;

/** The server's words for the list's filters; all others show everything. */
const STATUSES: Record<string, string> = { to_review: "submitted", accepted: "accepted", queried: "queried" };

/**
 * Spread after the results of `recordQuery` and `listQuery`, this replaces a whole `meta` that
 * they may have set; it isn't merged with it.
 */
const follows = { meta: { follows: ["trader_takings"] } };

export const traderTakingsPages = (eventId: string) =>
  pagedQuery({
    path: pathOf(eventId),
    of: TraderTakings,
    ...follows,
    // `show` is taken out of the parameters and sent as `status`: "to_review" becomes "submitted",
    // while a missing or unlisted value gives undefined.
    toParams: ({ show, ...params }) => ({ ...params, status: STATUSES[String(show)] }),
  });

const TakingsCounts = record({ toReview: number, accepted: number, queried: number });
export const countsIn = (meta: Record<string, unknown> = {}) => parse(TakingsCounts, meta.counts);

export const takingsQuery = (eventId: string, takingsId: string) => ({
  ...recordQuery({ path: `${pathOf(eventId)}/${encodeURIComponent(takingsId)}`, of: TraderTakings }),
  ...follows,
});

/**
 * `toSorted` makes a new array, so the rows handed to `select` keep their order. The dates are
 * compared as text, which gives the right order as long as they share one format.
 */
const newestFirst = (rows: TraderTakings[]) =>
  rows.toSorted((one, other) => other.createdAt.localeCompare(one.createdAt));

/** Those of one trader, from the newest on. */
export const takingsOfTraderQuery = (eventId: string, traderId: string) => ({
  ...listQuery({ path: pathOf(eventId), params: { sales_vendor_id: traderId }, of: TraderTakings }),
  select: newestFirst,
  ...follows,
});

type ShareTerms = Pick<TradeFee, "sharePercent" | "shareMinCents" | "shareMaxCents">;

/** What the event gets of takings, and which bound of the pitch fee made it so; nothing where the fee takes no share. */
export function shareOfSales({ sharePercent, shareMinCents, shareMaxCents }: ShareTerms, grossCents: number) {
  if (sharePercent === null) return undefined;
  // Rounded to a whole cent: 10% of 12,345 is 1,234.5, which becomes 1,235.
  const share = Math.round((grossCents * sharePercent) / 100);
  // The minimum is tested first, so it wins should it ever exceed the maximum. 5% of 100,000 is
  // 5,000; with a minimum of 8,000, `due` is 8,000 while `share` stays 5,000. A share equal to a
  // bound has the basis "none".
  if (shareMinCents !== null && share < shareMinCents) return { share, due: shareMinCents, basis: "minimum" as const };
  if (shareMaxCents !== null && share > shareMaxCents) return { share, due: shareMaxCents, basis: "maximum" as const };
  return { share, due: share, basis: "none" as const };
}

/**
 * What is still to be invoiced of the event's share: after a correction, what it has grown by since the `declared` takings
 * that were invoiced. Where it is negative, what was invoiced too much, with any tax that the invoices have added.
 */
export function shareToInvoice(
  { feeCents, feeCurrency, currency }: Pick<TraderTakings, "feeCents" | "feeCurrency" | "currency">,
  invoices: readonly Pick<TraderInvoiceLine, "id" | "purpose" | "status" | "amountCents" | "currency">[],
  declared: readonly Pick<TraderTakings, "feeCents" | "invoiceId">[],
): number {
  // Void invoices claim nothing, and cents of another currency can't be subtracted from this
  // share.
  const standing = invoices.filter(
    (each) => each.purpose === "sales_share" && each.status !== "void" && each.currency === (feeCurrency ?? currency),
  );
  const due = feeCents ?? 0;
  const left = standing.reduce((rest, { amountCents }) => rest - (amountCents ?? 0), due);
  // Keeps the shares of takings whose invoice still stands; an empty array drops the others, and
  // those without a share.
  const shares = declared.flatMap((each) =>
    each.invoiceId && standing.some(({ id }) => id === each.invoiceId) ? (each.feeCents ?? []) : [],
  );
  // Invoices may include tax, so growth is measured from share to share. With 12,000 due, 10,000
  // declared before and an invoice of 12,000, `left` is 0 but `grown` is 2,000. Without the length
  // check, `Math.max` of nothing is -Infinity, and the result would be Infinity.
  const grown = shares.length ? due - Math.max(...shares) : left;
  // Had the share fallen to 9,000, `grown` would be -1,000, and the answer is `left`: 9,000 -
  // 12,000 = -3,000, tax included.
  return grown < 0 ? left : grown;
}

interface EnteredTakings {
  trader: Pick<Trader, "id">;
  grossCents: number;
  cardCents: number | null;
  cashCents: number | null;
  note: string;
}

interface TakingsQuestion {
  takings: TraderTakings;
  note: string;
  notify: boolean;
}

export function useTakingsActions(eventId: string) {
  const { t, errorMessage } = useTraderLabels();
  const path = pathOf(eventId);
  const shared = {
    refreshes: { path: [path, `event/${eventId}/trader-invoices`, `event/${eventId}/sales-vendors`] },
    failure: errorMessage,
  };
  // `expected_version` comes after the spread, so a body can't override it.
  const act = ({ id: takingsId, version }: TraderTakings, action: string, body: object, attempt: ClientOptions) =>
    apiClient.post(`${path}/${takingsId}/${action}`, { ...body, expected_version: version }, attempt);
  const told = useToldByEmail();

  return {
    enter: useWrite({
      ...shared,
      write: ({ trader, grossCents, cardCents, cashCents, note }: EnteredTakings, attempt) =>
        apiClient.post(
          path,
          {
            sales_vendor_id: Number(trader.id),
            gross_cents: grossCents,
            card_cents: cardCents,
            cash_cents: cashCents,
            note: note.trim() || null,
          },
          attempt,
        ),
      success: t("takings.toasts.recorded"),
    }),
    accept: useWrite({
      ...shared,
      async write(takings: TraderTakings, attempt) {
        // A colleague who changes the fee changes the share with it, and the takings keep the one they are accepted at.
        await checkUnchanged(takingsQuery(eventId, takings.id), takings, ({ feeCents }) => [feeCents]);
        // Reached only if the check above hasn't thrown, so a changed share stops the acceptance
        // before anything is posted.
        return act(takings, "accept", {}, attempt);
      },
      success: (_, { businessName: name }) => t("takings.toasts.accepted", { name }),
    }),
    query: useWrite({
      ...shared,
      isLetter: true,
      // These values change with the amount, the wording or the choice to notify; a new version
      // alone leaves them as they are.
      once: ({ takings: { id: takingsId, grossCents }, note, notify }: TakingsQuestion) => [
        takingsId,
        grossCents,
        note,
        notify,
      ],
      // With `takings` taken out, `question` holds the note and `notify`, which become the body.
      write: ({ takings, ...question }, attempt) => act(takings, "query", question, attempt),
      success: (answer, { takings }) =>
        told(wasEmailSent(answer), t("takings.toasts.queried", { name: takings.businessName })),
    }),
    readAgain: useWrite({
      ...shared,
      write: (takings: TraderTakings, attempt) => act(takings, "read-again", {}, attempt),
      success: t("takings.toasts.readingAgain"),
    }),
    raiseInvoice: useWrite({
      ...shared,
      write: (takings: TraderTakings, attempt) => act(takings, "invoice", {}, attempt),
      success: (answer) => told(wasEmailSent(answer), t("takings.toasts.invoiceSent")),
    }),
  };
}
