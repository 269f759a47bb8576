/*
 * Keeps the traders of an event: their records, the fees they can be charged, what the team is
 * shown of each, and the actions that decide on them, place them and send them a page. A row holds
 * what belongs to the trader alone; payment state, vehicles, page link and pitch are looked up or
 * worked out by shownWith when it is shown. The map place names its trader, not the other way
 * round, so takePitch and leavePitch change the place and raise its version. Actions hand back the
 * fields to change on the trader, or change other rows themselves and return nothing.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { storeFile } from "../kernel/uploads.ts";
import { sendMessage } from "../outside/messages.ts";
import { organisations } from "../people/organisations.ts";
import { links, makeLink, stateOfLink, stopLink, type LinkRow } from "../portals/links.ts";
import { may } from "../rights.ts";
import { dayAt } from "../events/event-rules.ts";
import { toIso } from "../times.ts";
import { addCollection, amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { mapPlaces, pitchOf, zoneOf, type MapPlaceRow } from "./map-places.ts";
import { moves, type MoveRow } from "./map/move-requests.ts";
import { seedTradeFees, seedTraders } from "./seed-traders.ts";
import { loadInSlots, vehicleBookings } from "./traders/load-in.ts";
import { paperworkOf, type Paper } from "./traders/paperwork.ts";
import { tradeSettingsOf } from "./traders/trade-settings.ts";

/**
 * Amounts are in cents of the row's own currency, and one trader can book fees in several, so
 * whoever adds them up has to keep the currencies apart.
 */
export const tradeFeeFields = {
  /** "pitch", or "extra" for what is booked beside one. */
  kind: "pitch",
  name: "",
  price_cents: 0,
  deposit_cents: noNumber,
  /** What the event gets of the takings, in percent, and the bounds of that. */
  share_percent: noNumber,
  share_min_cents: noNumber,
  share_max_cents: noNumber,
  currency: "GBP",
};

export type TradeFeeRow = WorkspaceRow & typeof tradeFeeFields;
export const tradeFees = workspaceTable(tradeFeeFields, seedTradeFees);

/**
 * Passed to addCollection as its fields, while what is in state is filled in by onCreate. A new
 * column belongs in one of the two; traderFields joins them for the table.
 */
const ownFields = {
  business_name: "",
  /** "food", "drink", "market" or "sponsor". */
  kind: "food",
  offering: "",
  contact_name: noText,
  email: noText,
  phone: noText,
  website: noText,
  power_amps: noNumber,
  needs_water: false,
  pitch_fee_id: noNumber,
  organisation_id: noNumber,
};

/** What a trader has agreed to, as it read then. */
interface AcceptedTerms {
  /**
   * The whole text is kept, since agreedTerms compares it with the present terms.
   */
  text: string;
  by: string;
  at: string;
}

export interface TraderInvoice {
  /**
   * Unique across all traders, not just within one, because the invoice number and the bank's
   * sourceId are made from it alone.
   */
  id: number;
  /** "fees", "deposit", "balance" or "sales_share". */
  purpose: string;
  /**
   * An open invoice becomes paid or void; voidInvoices and the pay page leave the other two as
   * they are.
   */
  status: "open" | "paid" | "void";
  /**
   * Includes the tax, which taxText reckons out of it rather than adding it on top.
   */
  amount_cents: number;
  currency: string;
  /** In percent, as it was when the invoice was sent. */
  tax_rate?: number;
  /**
   * Compared as text in paymentOf, so it has to be written year first, with padded months and
   * days.
   */
  due_date: string;
  /**
   * Can be missing on a paid invoice; showInvoice then gives the due date instead.
   */
  paid_at?: string;
}

/**
 * Drops the tax rate and makes the number from the id: 7 becomes T-0007, and 12345 becomes
 * T-12345, as padStart never cuts.
 */
export const showInvoice = ({ tax_rate: _tax, ...invoice }: TraderInvoice) => ({
  ...invoice,
  invoice_number: `T-${String(invoice.id).padStart(4, "0")}`,
  paid_at: invoice.status === "paid" ? (invoice.paid_at ?? invoice.due_date) : null,
});

/**
 * The lists in here are single objects, so a new trader needs a copy, which onCreate makes with
 * structuredClone. Without it, new traders could share one list.
 */
const state = {
  /** "applied", "waitlisted", "approved", "confirmed", "on_site", "settled", "declined" or "withdrawn". */
  status: "applied",
  extras: [] as { fee_id: number; quantity: number }[],
  staff_allowance: noNumber,
  staff: [] as { name: string }[],
  /** What they have sent. */
  paperwork: [] as Paper[],
  invoices: [] as TraderInvoice[],
  /** Shared by those who came with one application, one on each date. */
  application_id: noNumber,
  answers: [] as { question: string; answer: string }[],
  pitch_needs: noText,
  photos: [] as { id: number; filename: string; url: string }[],
  products: [] as { id: number; name: string; price_cents: number | null }[],
  load_in_slot_id: noNumber,
  accepted_terms: null as AcceptedTerms | null,
};

export const traderFields = { ...ownFields, ...state };

export const traders = workspaceTable(traderFields, seedTraders);
export type TraderRow = WorkspaceRow & typeof traderFields;

/**
 * Decides whether fees are owed and whether open invoices count as income. A settled trader still
 * counts; one who is waitlisted, declined or withdrawn doesn't.
 */
export const isTrading = ({ status }: Pick<TraderRow, "status">): boolean =>
  ["approved", "confirmed", "on_site", "settled"].includes(status);

/** Traders pay into the bank at once. It is no ticket money, and so not among what the bank pays out for the event. */
export const depositOf = ({ business_name }: TraderRow, invoice: TraderInvoice) => ({
  type: "deposit" as const,
  amount: invoice.amount_cents,
  currency: invoice.currency,
  description: `${business_name}, invoice ${showInvoice(invoice).invoice_number}`,
  sourceId: `trader_invoice_${invoice.id}`,
});

/** How the map begins the name of a new pitch, in each language. */
const NEW_PITCH =
  /^((pitch|booth|bodplass|emplacement|espacio|försäljningsplats|lapak|myyntipaikka|stadeplads|standplatz|торговое место)\s+|出店区画)(?=\S)/iu;

/** "Pitch A4" on the map is the pitch "A4", while "Meadow 2" and "Yard 2" keep their names. */
export const codeOf = (name: string) => name.replace(NEW_PITCH, "");

/** And not for their share of sales. */
export const isForFees = ({ purpose }: TraderInvoice): boolean => purpose !== "sales_share";

/**
 * Sums up in one word where a trader stands, leaving void invoices aside. The order of the checks
 * matters: one open invoice past its date gives "overdue", even when others are paid.
 */
function paymentOf(world: World, { eventId, invoices, pitch_fee_id, extras }: TraderRow): string {
  const standing = invoices.filter(({ status }) => status !== "void");
  const open = standing.filter(({ status }) => status === "open");
  // A missing fee is looked up as 0, so no fee may have that id. A price of zero counts as no
  // cost, and a free pitch is therefore never waiting for an invoice.
  const costs = (feeId: number | null) => !!tradeFees(world).find(feeId ?? 0)?.price_cents;
  // True while something booked costs money but no invoice for fees stands. A share of sales
  // doesn't count as one, and a cancelled event asks for nothing.
  const isToInvoice =
    !standing.some(isForFees) &&
    !world.events.find(eventId)?.flagCancelled &&
    (costs(pitch_fee_id) || extras.some(({ fee_id }) => costs(fee_id)));
  // The comparison is strict: an invoice due on that very day isn't overdue yet.
  if (open.some(({ due_date }) => due_date < dayAt(world, eventId))) return "overdue";
  // Fewer open than standing means that something has been paid. A paid deposit with an open
  // balance is 1 of 2, so "part_paid"; a trader not yet invoiced at all has 0 of 0, so "unpaid".
  if (open.length || isToInvoice) return open.length < standing.length ? "part_paid" : "unpaid";
  return standing.length ? "paid" : "none";
}

/** Orin likes what an event doesn't have yet. */
function fitOf(world: World, trader: TraderRow) {
  // The trader isn't left out of the count, but shownWith asks only for those applied or
  // waitlisted, who aren't trading and so don't count themselves.
  const alike = traders(world).all(
    (other) => other.eventId === trader.eventId && other.kind === trader.kind && isTrading(other),
  ).length;
  // None or one alike is "strong", two to seven "possible", eight or more "weak".
  const fit = alike < 2 ? "strong" : alike < 8 ? "possible" : "weak";
  // Exactly 32 amps adds no remark, nor does a trader who gave no figure.
  const needs = trader.power_amps && trader.power_amps > 32 ? ["Needs more power than most pitches have"] : [];
  return {
    fit,
    reasons: [alike ? `You already have ${alike} of this kind` : "You have nobody of this kind yet", ...needs],
  };
}

/**
 * A declined trader can still be approved. For one who is trading or has withdrawn the list is
 * empty, and series-decision refuses whatever is sent.
 */
const nextDecisions = ({ status }: TraderRow): string[] =>
  /^(applied|waitlisted)$/.test(status) ? ["approve", "decline"] : status === "declined" ? ["approve"] : [];

/**
 * Includes the trader's own row. Without an application id the answer is empty; comparing anyway
 * would lump together all those who have none.
 */
export const sameApplication = (world: World, { application_id: id }: TraderRow): TraderRow[] =>
  id ? traders(world).all(({ application_id }) => application_id === id) : [];

/**
 * Sorted by the text of the date, so an event that is gone or has no start comes first, with an
 * empty date.
 */
const seriesDatesOf = (world: World, trader: TraderRow) =>
  sameApplication(world, trader)
    .map((row) => {
      const event = world.events.find(row.eventId);
      const pitch = pitchOf(world, row);
      return {
        sales_vendor_id: Number(row.id),
        event_id: Number(row.eventId),
        event_name: event?.displayName ?? "",
        date: event?.startDate?.slice(0, 10) ?? "",
        pitch_code: pitch && codeOf(pitch.name),
        status: row.status,
        next_decisions: nextDecisions(row),
      };
    })
    .toSorted((one, other) => one.date.localeCompare(other.date));

/** Whoever has agreed to other terms than those of now is asked again. */
export function agreedTerms(world: World, { eventId, accepted_terms }: TraderRow): AcceptedTerms | null {
  const { contract_terms: terms } = tradeSettingsOf(world, eventId);
  // Where the event has no terms, whatever was accepted earlier still stands. Otherwise a change
  // of a single character gives null.
  return !terms || accepted_terms?.text === terms ? accepted_terms : null;
}

/**
 * A booking holds the trader's id as a number while the row's own id is text, hence the
 * conversion.
 */
export const vehiclesOf = (world: World, trader: TraderRow) =>
  vehicleBookings(world).all(({ sales_vendor_id }) => sales_vendor_id === Number(trader.id));

/** Those who set up at that time, or have a vehicle come then. */
export const bookedOn = (world: World, slotId: string): TraderRow[] =>
  traders(world).all((trader) =>
    [trader, ...vehiclesOf(world, trader)].some(({ load_in_slot_id }) => load_in_slot_id === Number(slotId)),
  );

/**
 * Links that have been stopped stay in the table, so the state has to be asked; of several active
 * ones the last counts.
 */
const pageOf = (world: World, { id }: TraderRow): LinkRow | undefined =>
  links(world)
    .all(({ kind, subjectId }) => kind === "trader" && subjectId === id)
    .findLast((link) => stateOfLink(world, link) === "active");

/**
 * Null means that there is no active page, whereas an object with an empty opened_at means a page
 * that nobody has opened yet.
 */
const showPage = (link?: LinkRow) => (link ? { opened_at: link.openedAt && toIso(link.openedAt) } : null);

/**
 * Goes through all links of the trader, not just the one that pageOf would pick, so that no
 * earlier one stays active.
 */
function stopPages(world: World, { id }: TraderRow): void {
  for (const link of links(world).all(({ kind, subjectId }) => kind === "trader" && subjectId === id))
    stopLink(world, link);
}

/** The way to a trader's own page, for what they are sent. */
export function linkToPage(world: World, trader: TraderRow) {
  const { id: subjectId, eventId, contact_name, business_name } = trader;
  const person = contact_name ?? business_name;
  // An active link is used again, so two messages lead to the same page. Without one this adds a
  // link, so calling it isn't a mere lookup.
  const link = pageOf(world, trader) ?? makeLink(world, { kind: "trader", eventId, subjectId, person });
  return { label: "Your trader page", path: `/${link.id}` };
}

function shownWith(world: World, trader: TraderRow, user: UserRow) {
  // Asked for the trader's own event. Without this right the amounts of invoices become null
  // below, while number, status and due date stay.
  const seesAmounts = may(world, user, "event.finances", trader.eventId);
  // Gives null for a fee that is gone, which lets such an extra drop out of the list below instead
  // of breaking it.
  const fee = (id: number | null) => {
    const found = tradeFees(world).find(id ?? 0);
    if (!found) return null;
    const { id: feeId, eventId: _eventId, created_at: _created, updated_at: _updated, ...rest } = found;
    return { id: Number(feeId), ...rest };
  };
  const pitch = pitchOf(world, trader);
  const company = organisations(world).find(trader.organisation_id ?? 0);
  return {
    pitch_code: pitch ? codeOf(pitch.name) : null,
    pitch_fee: fee(trader.pitch_fee_id),
    extras: trader.extras.flatMap(({ fee_id, quantity }) => {
      const extra = fee(fee_id);
      return extra ? [{ name: extra.name, price_cents: extra.price_cents, currency: extra.currency, quantity }] : [];
    }),
    invoices: trader.invoices.map((invoice) => ({
      ...showInvoice(invoice),
      ...(!seesAmounts && { amount_cents: null }),
    })),
    payment: paymentOf(world, trader),
    paperwork: paperworkOf(trader),
    orin: /^(applied|waitlisted)$/.test(trader.status) ? fitOf(world, trader) : null,
    placement: pitch && { map_item: { name: pitch.name }, zone: zoneOf(world, pitch) ?? null },
    company: company ? { id: Number(company.id), name: company.name } : null,
    series_dates: seriesDatesOf(world, trader),
    vehicles: vehiclesOf(world, trader),
    load_in: loadInSlots(world).find(trader.load_in_slot_id ?? 0) ?? null,
    page: showPage(pageOf(world, trader)),
    accepted_terms: agreedTerms(world, trader),
  };
}

/** A wish for another pitch ends with the one that it was about. */
export function leavePitch(world: World, trader: TraderRow, wish: "approved" | "withdrawn" = "withdrawn"): void {
  const pitch = pitchOf(world, trader);
  // The raised version makes "place" refuse anyone who still holds the earlier one.
  if (pitch) Object.assign(pitch, { sales_vendor_id: null, version: pitch.version + 1 });
  // Runs even for a trader without a pitch, so no open request is left behind after a decline or a
  // removal.
  for (const move of moves(world).all((row) => row.sales_vendor_id === Number(trader.id) && row.status === "open"))
    amend<MoveRow>(world, "site_map_move", move, { status: wish });
}

/** Whoever was on the pitch has none now. */
export function takePitch(world: World, trader: TraderRow, pitch: MapPlaceRow, user: UserRow): void {
  // Has to be read before the pitch is given away, as the place then names the new trader.
  const holder = traders(world).find(pitch.sales_vendor_id ?? 0);
  // The old pitch is freed first; done after the next line, this could find the new pitch and
  // empty it. Being placed grants an open wish to move, hence "approved".
  leavePitch(world, trader, "approved");
  Object.assign(pitch, { sales_vendor_id: Number(trader.id), version: pitch.version + 1 });
  // The former holder's row has no pitch field to change, but what is shown of them is different
  // now, so an empty change goes through amend.
  if (holder && holder !== trader) amend<TraderRow>(world, "sales_vendor", holder, {}, user);
}

const DECISIONS: Record<string, string> = { approve: "approved", waitlist: "waitlisted", decline: "declined" };

export function addTraderRoutes(api: Api): void {
  const { app, world } = api;
  const { addAction, rowFor } = addCollection<TraderRow>(api, {
    path: "sales-vendors",
    kind: "sales_vendor",
    section: "vendors",
    table: traders,
    fields: ownFields,
    refersTo: { organisation: ["organisation_id"] },
    also: shownWith,
    // An entry that comes out false, null or empty means no complaint, so the email may be left
    // out.
    check: ({ business_name, email }) => ({
      business_name: !business_name.trim() && "Required",
      email: email && !email.includes("@") && "Enter an email address",
    }),
    // One whom the team adds itself has been accepted.
    onCreate: () => ({ ...structuredClone(state), status: "approved" }),
    // Otherwise the pitch would go on naming a trader who is gone, and their page would stay
    // active.
    onRemove(trader) {
      leavePitch(world, trader);
      stopPages(world, trader);
    },
  });

  addAction("decide", (trader, { sent }) => {
    const status = DECISIONS[String(sent.decision)];
    if (!status) throw new Refusal(422, "No such decision");
    // Leaving out notify sends the message; it takes an explicit false to hold it back. A trader
    // without an address is decided on all the same.
    if (trader.email && sent.notify !== false)
      sendMessage(world, {
        to: trader.email,
        subject: String(sent.subject),
        text: String(sent.message),
        link: linkToPage(world, trader),
      });
    // Approval leaves pitch and arrival time alone. Waitlisting and declining give up both, so
    // that others can have them.
    if (status === "approved") return { status };
    leavePitch(world, trader);
    return { status, load_in_slot_id: null };
  });

  addAction("series-decision", (trader, { sent, user }) => {
    // Searched within the same application, so a date of some other trader isn't found. The id has
    // to be sent as a number.
    const date = sameApplication(world, trader).find(({ id }) => Number(id) === sent.sales_vendor_id);
    if (!date) throw new Refusal(404, "The trader hasn't applied for this date");
    // The date can belong to another event than the one in the path, so the right is asked for
    // that event.
    if (!may(world, user, "event.edit", date.eventId)) throw new Refusal(403, "Your role doesn't allow this");
    // Declining a date that has been approved meanwhile ends here, as does "waitlist", which
    // nextDecisions doesn't offer.
    if (!nextDecisions(date).includes(String(sent.decision)))
      throw new Refusal(409, "Somebody else has decided on this date", { code: "version_conflict" });
    amend<TraderRow>(world, "sales_vendor", date, { status: DECISIONS[String(sent.decision)] }, user);
  });

  addAction("place", (trader, { sent, user }) => {
    const pitch = mapPlaces(world).find(Number(sent.map_item_id));
    // A place that isn't found has no eventId, so it fails here just like one of another event.
    if (pitch?.eventId !== trader.eventId)
      throw new Refusal(404, "This pitch is no longer on the map", { code: "pitch_not_found" });
    if (pitch.kind !== "area") throw new Refusal(422, "Only an area can be a pitch", { code: "not_a_pitch" });
    const holder = traders(world).find(pitch.sales_vendor_id ?? 0);
    // A trader who already has this pitch needs no replace.
    if (holder && holder !== trader && !sent.replace)
      throw new Refusal(409, "Another trader is on this pitch", { code: "pitch_taken" });
    // Applies even with replace: whoever takes over a pitch must have seen its latest state.
    if (sent.item_version !== pitch.version)
      throw new Refusal(409, "Somebody else has changed this pitch", { code: "version_conflict" });
    takePitch(world, trader, pitch, user);
  });
  addAction("unplace", (trader) => leavePitch(world, trader));

  addAction("send-page", (trader) => {
    // Comes before linkToPage, which could otherwise make a link that is sent to nobody.
    if (!trader.email) throw new Refusal(422, "The trader has no email address");
    const link = linkToPage(world, trader);
    sendMessage(world, { to: trader.email, subject: "Your trader page", link });
  });
  addAction("stop-page", (trader) => {
    stopPages(world, trader);
  });

  // Whoever enters or confirms a date has looked at the paper.
  addAction("certificate-expiry", ({ paperwork }, { sent }) => ({
    paperwork: paperwork.map((paper) =>
      paper.id === sent.certificate_id
        ? { ...paper, status: "checked", expires_on: sent.expires_on as string | null, expiry_source: "user" }
        : paper,
    ),
  }));

  // The files themselves aren't kept: each opens as a page that names it.
  app.get("/api/event/:eventId/sales-vendors/:id/documents/certificate/:document", async (c) => {
    const { paperwork, business_name } = await rowFor(c);
    // Looks at the papers on the row itself, not at the placeholders that paperworkOf adds for
    // missing ones.
    const paper = paperwork.find(({ id }) => id === Number(c.req.param("document")));
    if (!paper?.filename) throw new Refusal(404, "This file is gone");
    const file = new File([`${paper.label} of ${business_name}`], `${paper.filename}.txt`, { type: "text/plain" });
    return c.json({ data: { url: new URL(storeFile(world, file), c.req.url).href } });
  });
}
