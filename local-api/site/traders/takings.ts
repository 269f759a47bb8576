/*
 * Keeps what traders have sold, works out the event's share and takes it through to an invoice.
 * Takings come from the trader through declareTakings or from the team through the collection's
 * create, and both ways supersede the trader's earlier undecided ones. From there "accept" fixes
 * the share and "invoice" bills what earlier invoices don't cover, while "query" sends a question
 * back. The amount invoiced is read from the trader's invoices at each step instead of being
 * stored on the row, so voiding an invoice changes what may be billed next.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { readableText } from "../../artists/document-files.ts";
import { SECOND } from "../../clock.ts";
import { storeFile } from "../../kernel/uploads.ts";
import { nameOf } from "../../names.ts";
import { sendMessage } from "../../outside/messages.ts";
import { paged, pageOf } from "../../paging.ts";
import { eventFor, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { mainCurrencyOf, toMinor } from "../../sales/figures.ts";
import { showRecord } from "../../workspace/changes.ts";
import {
  addCollection,
  amend,
  enter,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { FIGURE, readWritten } from "../../written-amounts.ts";
import { isTrading, tradeFees, traders, type TraderRow } from "../traders.ts";
import { raiseTraderInvoice, voidInvoices } from "./invoices.ts";
import { seedTakings } from "./seed-takings.ts";

/**
 * What was found in the attached reports, set beside the gross that was declared.
 */
interface Reading {
  /** "matches", "differs", "unclear", "reading" or "failed". */
  state: string;
  /**
   * In minor units; null while the reports are being read and when no total was found.
   */
  total_cents: number | null;
  /**
   * The days that the reports cover; readReports leaves both null.
   */
  from: string | null;
  to: string | null;
}

/**
 * What the team may send when it enters takings. The fields of state below are kept apart from
 * these, because they are set by the steps here.
 */
const sentFields = {
  sales_vendor_id: 0,
  gross_cents: 0,
  card_cents: noNumber,
  cash_cents: noNumber,
  note: noText,
};

/**
 * Starting values of what the steps set. It holds an array, so new rows take a structuredClone and
 * don't share it.
 */
const state = {
  currency: "GBP",
  /** "trader" or "organiser". */
  source: "organiser",
  by_name: noText,
  evidence: [] as { id: number; filename: string }[],
  reading: null as Reading | null,
  /** "submitted", "accepted", "queried" or "superseded". */
  status: "submitted",
  query_note: noText,
  /** False where the trader should have heard of the last step by email, and has no address. */
  email_sent: true,
  invoice_id: noNumber,
  /** The share at which they were accepted: the fee may ask for another since. */
  accepted_share: undefined as number | null | undefined,
};
export const takingsFields = { ...sentFields, ...state };
export const takings = workspaceTable(takingsFields, seedTakings);
type TakingsRow = WorkspaceRow & typeof takingsFields;

const traderOf = (world: World, { sales_vendor_id }: Pick<TakingsRow, "sales_vendor_id">): TraderRow | undefined =>
  traders(world).find(sales_vendor_id);

/** What the event gets of the takings; null where the pitch fee takes no share. */
function shareOf(world: World, row: TakingsRow): number | null {
  // Undefined means not accepted yet. Null is a decision too, accepted without a share, and is
  // returned as it is, so a fee changed later doesn't reopen it.
  if (row.accepted_share !== undefined) return row.accepted_share;
  const fee = tradeFees(world).find(traderOf(world, row)?.pitch_fee_id ?? 0);
  // A trader without a fee, or with a fee that has no percentage, owes no share, whatever minimum
  // the fee names.
  if (!fee || fee.share_percent === null) return null;
  // Takings of 482000 at 3 % give 14460.
  const share = Math.round((row.gross_cents * fee.share_percent) / 100);
  // The maximum is applied last. With a minimum of 20000, the 14460 from above becomes 20000; a
  // missing limit doesn't bind.
  return Math.min(Math.max(share, fee.share_min_cents ?? 0), fee.share_max_cents ?? Infinity);
}

/** What a trader has been invoiced for of their share. */
const invoicedOf = (world: World, row: TakingsRow): number =>
  sum(
    (traderOf(world, row)?.invoices ?? []).filter(
      ({ purpose, status, currency }) => purpose === "sales_share" && status !== "void" && currency === row.currency,
    ),
    ({ amount_cents }) => amount_cents,
  );

/** The invoice for the share, while it stands. */
const invoiceIdOf = (world: World, row: TakingsRow): number | null =>
  traderOf(world, row)?.invoices.find(({ id, status }) => id === row.invoice_id && status !== "void")?.id ?? null;

/** Newer takings take the place of those that nobody has accepted yet. */
function replaceEarlier(world: World, row: TakingsRow, user?: UserRow): void {
  // Accepted takings are left alone here: they stand until their correction is accepted in turn.
  // The row's own id is excluded because it may be in the table already.
  const earlier = takings(world).all(
    (other) =>
      other.id !== row.id && other.sales_vendor_id === row.sales_vendor_id && /submitted|queried/.test(other.status),
  );
  for (const each of earlier) amend<TakingsRow>(world, "trader_takings", each, { status: "superseded" }, user);
}

/**
 * The currency of the trader's pitch fee comes first, so that share and fee are in the same one;
 * without a fee it is the event's main currency.
 */
export const currencyOf = (world: World, { pitch_fee_id, eventId }: TraderRow): string =>
  tradeFees(world).find(pitch_fee_id ?? 0)?.currency ?? mainCurrencyOf(world.events.find(eventId)!);

/** What Orin makes of reports with a line such as "Total 1,250.00". */
async function readReports(reports: File[], gross_cents: number, currency: string): Promise<Reading> {
  // The texts are joined in the order of the files, and only the first total in them counts, even
  // if a later report has another.
  const texts = await Promise.all(reports.map(readableText));
  // Up to five characters that aren't digits may stand between the word and the figure, such as a
  // colon and a space. The word must begin at a word boundary, so "Subtotal" isn't taken.
  const [, figure = ""] = new RegExp(String.raw`\btotal\D{0,5}(${FIGURE})`, "i").exec(texts.join("\n")) ?? [];
  const total = readWritten(figure, currency);
  const total_cents = total === undefined ? null : toMinor(total, currency);
  // The match is exact to the minor unit: 125000 read against 125001 declared differs.
  const state = total_cents === null ? "unclear" : total_cents === gross_cents ? "matches" : "differs";
  return { state, total_cents, from: null, to: null };
}

/** What a trader says that they have sold. */
export function declareTakings(
  world: World,
  trader: TraderRow,
  { reports, ...sent }: Pick<TakingsRow, "gross_cents" | "card_cents" | "cash_cents" | "note"> & { reports: File[] },
): void {
  // Entered with a placeholder reading if there are reports, and with null if there are none. File
  // ids start at ten times the number of rows before this one: with five rows, two files get 50
  // and 51.
  const row = enter(world, "trader_takings", takings, {
    ...structuredClone(takingsFields),
    ...sent,
    eventId: trader.eventId,
    sales_vendor_id: Number(trader.id),
    source: "trader",
    by_name: trader.contact_name,
    currency: currencyOf(world, trader),
    evidence: reports.map(({ name }, index) => ({ id: takings(world).all().length * 10 + index, filename: name })),
    reading: reports.length ? { state: "reading", total_cents: null, from: null, to: null } : null,
  });
  // After the row is entered, since its new id is what keeps it from superseding itself.
  replaceEarlier(world, row);
  if (reports.length)
    world.clock.after(4 * SECOND, async () => {
      // Compared with the gross as it was sent, four seconds after the takings were entered.
      const reading = await readReports(reports, sent.gross_cents, currencyOf(world, trader));
      amend<TakingsRow>(world, "trader_takings", row, { reading });
    });
}

export function addTakingsRoutes(api: Api): void {
  const { app, world } = api;
  const { addAction } = addCollection<TakingsRow>(api, {
    path: "trader-takings",
    kind: "trader_takings",
    table: takings,
    fields: sentFields,
    readers: "event.finances",
    only: ["read", "create"],
    // Until takings are accepted the fee is worked out anew whenever they are shown, and so
    // follows changes to the pitch fee. An invoice that was voided shows as null.
    also: (_, row) => ({
      sales_vendor_id: undefined,
      business_name: traderOf(world, row)?.business_name ?? "",
      fee_cents: shareOf(world, row),
      fee_currency: row.currency,
      invoice_id: invoiceIdOf(world, row),
    }),
    // The trader must belong to the same event and be trading; an unknown id fails the same test.
    check: ({ gross_cents, sales_vendor_id, eventId }) => {
      const trader = traders(world).find(sales_vendor_id);
      return {
        gross_cents: gross_cents < 0 && "Enter 0 or more",
        sales_vendor_id: !(trader?.eventId === eventId && isTrading(trader)) && "Choose a trader of this event",
      };
    },
    // Currency and name are set here and not taken from the sender. The trader is taken to exist,
    // which rests on the check above.
    onCreate(row, { user }) {
      replaceEarlier(world, row, user);
      return { ...structuredClone(state), currency: currencyOf(world, traderOf(world, row)!), by_name: nameOf(user) };
    },
  });

  app.get("/api/event/:eventId/trader-takings", (c) => {
    const { id } = eventFor(c, "event.finances");
    const user = userFor(c, "signedIn");
    const { status, sales_vendor_id: trader } = c.req.query();
    // The counts are taken before the filters, so they stay the same whichever status or trader is
    // asked for.
    const ofEvent = takings(world).all(({ eventId }) => eventId === id);
    const count = (wanted: string) => ofEvent.filter((row) => row.status === wanted).length;
    const asked = ofEvent.filter(
      (row) => (!status || row.status === status) && (!trader || row.sales_vendor_id === Number(trader)),
    );
    // Reversed, so that the rows added last come first, and before paging, so that page one holds
    // them.
    const rows = asked.toReversed().map((row) => showRecord(world, user, row, "trader_takings"));
    const page = paged.meta(pageOf(rows, c.req.query(), 20));
    const counts = { to_review: count("submitted"), accepted: count("accepted"), queried: count("queried") };
    return c.json({ ...page, meta: { ...page.meta, counts } });
  });

  // The steps call this before they change anything, so a decision made in the meantime is refused
  // with 409 and not overwritten.
  const refuseUnless = (isPossible: boolean) => {
    if (!isPossible) throw new Refusal(409, "Somebody else has decided on these takings", { code: "version_conflict" });
  };
  addAction("accept", (row, { user }) => {
    refuseUnless(/submitted|queried/.test(row.status));
    // A correction of what was accepted before: the trader pays one share, and what it has grown by.
    const corrected = takings(world).all(
      ({ sales_vendor_id, status }) => sales_vendor_id === row.sales_vendor_id && status === "accepted",
    );
    // Superseded rows keep their invoice_id, which is why it can still be looked up from them
    // further down.
    for (const each of corrected) amend<TakingsRow>(world, "trader_takings", each, { status: "superseded" }, user);
    const trader = traderOf(world, row);
    // Worked out while accepted_share is still undefined, so the fee as it is now applies; the
    // returned change then fixes it.
    const accepted_share = shareOf(world, row);
    const share = accepted_share ?? 0;
    // What was invoiced too much and isn't paid yet is invoiced anew.
    if (trader && share < invoicedOf(world, row))
      voidInvoices(world, trader, user, ({ purpose }) => purpose === "sales_share");
    // Read again after the voiding, as the sum may have dropped.
    const invoiced = invoicedOf(world, row);
    const invoice_id = corrected.map((each) => invoiceIdOf(world, each)).find((id) => id) ?? null;
    // The earlier invoice is carried over only if it covers the share. With 200 invoiced, a share
    // of 200 keeps it; a share of 300 gets null, so that "invoice" can bill the 100 still due.
    return { status: "accepted", accepted_share, invoice_id: invoiced && share <= invoiced ? invoice_id : null };
  });
  addAction("query", (row, { sent }) => {
    refuseUnless(/submitted|queried/.test(row.status));
    const query_note = String(sent.note ?? "").trim();
    if (!query_note) throw new Refusal(422, "Say what doesn't add up");
    // Without an address the question is still stored. email_sent turns false only if the trader
    // was to be notified and couldn't be; choosing not to notify counts as true.
    const to = traderOf(world, row)?.email;
    if (to && sent.notify !== false) sendMessage(world, { to, subject: "About your takings", text: query_note });
    return { status: "queried", query_note, email_sent: sent.notify === false || !!to };
  });
  addAction("read-again", (row) => {
    // Held on to before the returned change puts the "reading" state in its place; the timer puts
    // this one back.
    const { reading } = row;
    // Orin finds the same in the reports each time.
    world.clock.after(4 * SECOND, () => amend<TakingsRow>(world, "trader_takings", row, { reading }));
    return { reading: { state: "reading", total_cents: null, from: null, to: null } };
  });
  addAction("invoice", (row, { user }) => {
    // Only the difference is billed: a share of 300 with 200 invoiced gives 100. At 0 or less
    // there is nothing to bill and the step is refused.
    const amount_cents = (shareOf(world, row) ?? 0) - invoicedOf(world, row);
    const trader = traderOf(world, row);
    refuseUnless(row.status === "accepted" && !invoiceIdOf(world, row) && amount_cents > 0 && !!trader);
    const due = { purpose: "sales_share", amount_cents, currency: row.currency };
    return { invoice_id: raiseTraderInvoice(world, trader!, due, user).id, email_sent: !!trader!.email };
  });

  // The files themselves aren't kept: each opens as a page that names it.
  app.get("/api/event/:eventId/sales-vendors/:trader/documents/takings/:document", (c) => {
    eventFor(c, "event.finances");
    const reports = takings(world)
      .all(({ sales_vendor_id }) => sales_vendor_id === Number(c.req.param("trader")))
      .flatMap(({ evidence }) => evidence);
    const report = reports.find(({ id }) => id === Number(c.req.param("document")));
    if (!report) throw new Refusal(404, "This file is gone");
    const file = new File([report.filename], `${report.filename}.txt`, { type: "text/plain" });
    return c.json({ data: { url: new URL(storeFile(world, file), c.req.url).href } });
  });
}
