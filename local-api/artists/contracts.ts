/*
 * Holds the contracts of events, keeps drafts up to date and takes a contract through sending,
 * reminding, signing and declining. Listeners and the exported follow functions rewrite drafts
 * through amend as names, fees, days and shares change. What was sent keeps its text and heading
 * until draftAgain makes a draft of it, though its address can be corrected meanwhile. The
 * functions that move the status return the changed fields and leave writing them to their caller.
 * The other party signs through links, and stopping those ends the signing while the status stays.
 */
import { isDeepStrictEqual } from "node:util";
import { html } from "hono/html";
import { Refusal } from "../answers.ts";
import { DAY } from "../clock.ts";
import { dayAsPlanned } from "../events/event-day.ts";
import { nameOf } from "../names.ts";
import { sendMessage } from "../outside/messages.ts";
import { endAfterEvent, links, makeLink, stateOfLink, stopLink } from "../portals/links.ts";
import { toDecimal } from "../sales/figures.ts";
import { tradeFees, type TradeFeeRow, type TraderRow } from "../site/traders.ts";
import { table } from "../table.ts";
import { isCancelled } from "../tickets/inventory.ts";
import { fromApiTime, toApiDay, toApiTime } from "../times.ts";
import { dealSummary, offerTo, type OfferRow } from "../venue-operations/offers.ts";
import { versionsOf, whenChanged } from "../workspace/changes.ts";
import { amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import { onlyFigureIn } from "../written-amounts.ts";
import { setsOf, showDateOf, showDayOf, whenPlayingChanges, type Act } from "./advances.ts";
import { artists, type ArtistRow } from "./artists.ts";
import {
  booked,
  clausesFor,
  onlyAmountIn,
  partiesAt,
  writeDay,
  writeMoney,
  writeShowDays,
  type Contact,
  type Party,
} from "./contract-parties.ts";
import { contractTemplates, placeholdersIn, templatesAt, type Clause } from "./contract-templates.ts";
import { movesWithEvent, programmingItems } from "./programme.ts";
import { dealsOf } from "./seed-deals.ts";

interface Signature {
  party: "counterparty" | "organiser";
  name: string;
  at: string;
  via_orin: boolean;
  /**
   * Null if the signer is the party itself, and htmlOf then writes that side's own name.
   */
  on_behalf_of: string | null;
}

interface HistoryEntry {
  /**
   * The place in the history counted from 1, which holds as long as entries are only added at the
   * end.
   */
  id: number;
  created_at: string;
  /** "status" or "reminder". */
  kind: string;
  to_status: string | null;
  actor_kind: "user" | "counterparty";
  actor_name: string | null;
}

/** What the event team edits in a draft. */
export const draftFields = {
  counterparty_email: noText,
  /** The contact who signs for them, if they don't sign themselves. */
  signatory_contact_id: noNumber,
  clauses: [] as Clause[],
};

/**
 * Gives both the type of a contract and the defaults of a new one. draftFor clones it, so that
 * rows don't share these arrays.
 */
const contractFields = {
  ...draftFields,
  /** As its template had them when it was made. */
  template_clauses: [] as Clause[],
  title: "",
  kind: "performer",
  /** "draft", "sent", "counterparty_signed", "fully_signed", "declined" or "voided". */
  status: "draft",
  counterparty_name: "",
  counterparty_company: noText,
  signatory_name: noText,
  contacts: [] as Contact[],
  talent_booking_id: noNumber,
  sales_vendor_id: noNumber,
  organisation_id: noNumber,
  fee_cents: noNumber,
  currency: "GBP",
  sent_at: noText,
  reminded_at: noText,
  /** What stands above its clauses, as it was sent. */
  heading: null as ReturnType<typeof headingOf> | null,
  /** Why one side no longer wants it. */
  void_reason: noText,
  signatures: [] as Signature[],
  history: [] as HistoryEntry[],
};

export type ContractRow = WorkspaceRow & typeof contractFields;

export const CONTRACT = "contract";

/**
 * Without a main contact the party signs for itself: the id and name are null, and the address is
 * the party's own. That address also stands in for a main contact who has none.
 */
function signerOf({ contacts, email }: Party) {
  const main = contacts.find(({ is_main }) => is_main);
  return {
    counterparty_email: main?.email ?? email,
    signatory_contact_id: main?.id ?? null,
    signatory_name: main?.name ?? null,
  };
}

function partyOf(world: World, row: ContractRow): Party | undefined {
  // A party's "of" holds its id under the name of the contract's column, such as
  // talent_booking_id, so one test does for the different kinds of party. No match means that they
  // have left the event.
  const isTheirs = ({ of }: Party) => Object.entries(of).every(([name, id]) => row[name as keyof ContractRow] === id);
  return Object.values(partiesAt(world, row.eventId)).flat().find(isTheirs);
}

/** Who can sign a draft by now. It goes to their main contact, unless the team has chosen somebody else. */
export function contactsNow(world: World, row: ContractRow): Partial<ContractRow> {
  const party = partyOf(world, row);
  if (!party || JSON.stringify(party.contacts) === JSON.stringify(row.contacts)) return {};
  // The draft moves to the new main contact only if it was addressed to the former one, by id or
  // by email. Where there was no main contact, it does so only if no address was entered yet. The
  // list of contacts is renewed either way.
  const before = row.contacts.find(({ is_main }) => is_main);
  const hadMain = before
    ? row.signatory_contact_id === before.id || row.counterparty_email === before.email
    : !row.counterparty_email;
  return { contacts: party.contacts, ...(hadMain && signerOf(party)) };
}

type Text = string | null;
type Named = WorkspaceRow & { display_name?: string; business_name?: string; name?: string } & {
  [field in "primary_contact_name" | "contact_name" | "primary_contact_email" | "contact_email" | "email"]?: Text;
};
const nameIn = (row?: Named) => row?.display_name ?? row?.business_name ?? row?.name;
/** Speakers mostly speak for themselves. */
const contactIn = (row?: Named) => row?.primary_contact_name || row?.contact_name || nameIn(row);
const emailIn = (row?: Named) => row?.primary_contact_email ?? row?.contact_email ?? row?.email;

/** A draft calls somebody by their new name, where it had the one before. */
function renamed({ counterparty_name, clauses }: ContractRow, was?: string, is?: string): Partial<ContractRow> {
  if (!was || !is || was === is || counterparty_name !== was) return {};
  // Passed as a function, the new name goes in as it is; in a plain replacement string, "$&" would
  // be read as a pattern.
  const clausesNow = clauses.map((clause) => ({ ...clause, body: clause.body.replaceAll(was, () => is) }));
  return { counterparty_name: is, clauses: clausesNow };
}

/**
 * Whoever was sent a contract still signs it once their address is corrected: a reminder brings them their link there.
 * The one that went to the former address opens it no longer.
 */
function correctAddress(world: World, row: ContractRow, was: string, is: string, user?: UserRow): void {
  // Drafts are left to contactsNow, and contracts that are fully signed or voided keep the address
  // they had.
  if (!/^(sent|counterparty_signed|declined)$/.test(row.status) || row.counterparty_email !== was) return;
  stopLinksOf(world, row);
  const contacts = row.contacts.map((each) => (each.email === was ? { ...each, email: is } : each));
  amend(world, CONTRACT, row, { counterparty_email: is, contacts }, user);
}

// Sets up one listener for each kind of record, with the column by which a contract refers to it.
// Those columns hold numbers, hence Number() around the record's id.
for (const [kind, of] of [
  ["talent_booking", "talent_booking_id"],
  ["sales_vendor", "sales_vendor_id"],
  ["organisation", "organisation_id"],
] as const)
  whenChanged<Named>(kind, (world, { before, after }, user) => {
    if (before && !after)
      for (const row of contracts(world).all((each) => each[of] === Number(before.id) && each.status === "sent"))
        stopLinksOf(world, row);
    // Goes over all drafts of the event, as contactsNow may change each of them, but renames only
    // those of this record. After a removal there is no "after", so no eventId matches and the
    // loop is empty.
    for (const row of contracts(world).all(({ eventId, status }) => eventId === after?.eventId && status === "draft")) {
      const name = row[of] === Number(after!.id) && renamed(row, nameIn(before), nameIn(after));
      const changes = { ...name, ...contactsNow(world, row) };
      if (Object.keys(changes).length) amend(world, CONTRACT, row, changes, user);
    }
    const [was, is] = [emailIn(before), emailIn(after)];
    // With the same contact as before, a new address counts as a correction. If the contact
    // changed as well, a sent contract stays with the person who got it.
    if (was && is && was !== is && contactIn(before) === contactIn(after))
      for (const row of contracts(world).all((each) => each[of] === Number(after!.id)))
        correctAddress(world, row, was, is, user);
  });

/** The clauses with the event's new name. An act keeps its own, which may hold the event's. */
const withEventName = ({ clauses, counterparty_name: act }: ContractRow, was: string, is: string): Clause[] =>
  clauses.map((clause) => {
    // Splitting at the act's name leaves it untouched. With "Bay Fest" now called "Hill Fest",
    // "Bay Fest Band performs at Bay Fest" becomes "Bay Fest Band performs at Hill Fest". An empty
    // old name is skipped, since replaceAll would insert the new one between all characters.
    const parts = clause.body.split(act);
    return { ...clause, body: parts.map((part) => (was ? part.replaceAll(was, () => is) : part)).join(act) };
  });

/** A draft calls the event by its new name. */
export function followEventName(world: World, event: EventRow, { displayName: was }: EventRow, user: UserRow): void {
  if (was === event.displayName) return;
  for (const row of contracts(world).all(({ eventId, status }) => eventId === event.id && status === "draft"))
    amend(world, CONTRACT, row, { clauses: withEventName(row, was, event.displayName) }, user);
}

const feeOf = ({ fee_amount_cents, fee_currency }: ArtistRow) => ({
  fee_cents: fee_amount_cents || null,
  currency: fee_currency ?? "GBP",
});
/**
 * Without a fee this gives the placeholder, so a fee entered later finds its place in the text,
 * and one taken away leaves the placeholder that stops sending.
 */
const writeFee = ({ fee_cents, currency }: ReturnType<typeof feeOf>) => writeMoney(fee_cents, currency) ?? "{{fee}}";

/**
 * What a draft says by now of the terms of its booking, such as its deposit: what nobody has reworded is written anew.
 * The fee is followed in other words, too.
 */
function withTerms(
  world: World,
  row: ContractRow,
  before: ArtistRow,
  after: ArtistRow,
  offerBefore?: OfferRow,
): Partial<ContractRow> {
  // A clause counts as not reworded if it matches the template as it was at drafting, or one of
  // the brand's present templates.
  const usual = [...row.template_clauses, ...templatesAt(world, row.eventId).flatMap(({ clauses }) => clauses)];
  const textsFor = (act: ArtistRow, offer?: OfferRow) =>
    clausesFor(world, row.eventId, booked(world, act, offer), usual).map(({ body }) => body);
  // Both lists are made from the same texts in the same order, so a clause found in "said" has its
  // new wording at the same index in "says". A reworded clause isn't found and keeps its body.
  const [said, says] = [textsFor(before, offerBefore), textsFor(after)];
  const [was, is] = [feeOf(before), feeOf(after)];
  // A draft whose fee or currency differs from the booking's former one keeps its own.
  const isTheirFee = row.fee_cents === was.fee_cents && row.currency === was.currency;
  function follow({ key, body }: Clause) {
    const written = says[said.indexOf(body)] ?? body;
    if (written !== body || key !== "fee" || !isTheirFee) return written;
    const followed = body.replaceAll(writeFee(was), () => writeFee(is));
    const isInOtherWords = followed === body && was.fee_cents !== is.fee_cents && is.fee_cents;
    // In free wording the figure is replaced only if it is the sole amount and equals the old fee.
    // With a fee of 130000 cents, a clause whose only amount is 1300 follows; one that names 1200,
    // or two amounts, stays.
    if (!isInOtherWords || onlyAmountIn(body, is.currency) !== was.fee_cents) return followed;
    // Both "1.300,00" and "1.300" count as written with a decimal comma, while "1,300.00" doesn't.
    const [figure, fee] = [onlyFigureIn(body, is.currency)!, toDecimal(is.fee_cents!, is.currency)];
    // "1.300,00" has a German comma.
    return body.replace(figure, /,\d\d$|\.\d{3}$/.test(figure) ? fee.replace(".", ",") : fee);
  }
  return { clauses: row.clauses.map((clause) => ({ ...clause, body: follow(clause) })), ...(isTheirFee && is) };
}

whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  if (!before || !after) return;
  const isTheirs = (row: ContractRow) => row.status === "draft" && row.talent_booking_id === Number(after.id);
  for (const row of contracts(world).all(isTheirs)) {
    const changes = withTerms(world, row, before, after);
    if (!isDeepStrictEqual({ ...row, ...changes }, row)) amend(world, CONTRACT, row, changes, user);
  }
});

/** A trader's draft names the pitch fee by which they are invoiced, unless another one was agreed on. */
export function followPitchFee(
  world: World,
  trader: Pick<TraderRow, "id">,
  fees: { before?: TradeFeeRow; after?: TradeFeeRow },
  user?: UserRow,
): void {
  const priceOf = (fee?: TradeFeeRow) => ({ fee_cents: fee?.price_cents ?? null, currency: fee?.currency ?? "GBP" });
  const [was, is] = [priceOf(fees.before), priceOf(fees.after)];
  // Only a draft that still has the former price and currency follows; a fee that was set
  // differently is left.
  const isTheirs = ({ status, sales_vendor_id, fee_cents, currency }: ContractRow) =>
    status === "draft" && sales_vendor_id === Number(trader.id) && isDeepStrictEqual({ fee_cents, currency }, was);
  for (const row of isDeepStrictEqual(was, is) ? [] : contracts(world).all(isTheirs)) {
    const follow = ({ body, ...clause }: Clause) => ({
      ...clause,
      body: clause.key === "fee" ? body.replaceAll(writeFee(was), () => writeFee(is)) : body,
    });
    amend(world, CONTRACT, row, { clauses: row.clauses.map(follow), ...is }, user);
  }
}

// Hears of a trader who gets another pitch fee. When the price of a fee itself changes,
// followPitchFee has to be called with that fee before and after.
whenChanged<TraderRow>("sales_vendor", (world, { before, after }, user) => {
  const feeOfTrader = ({ pitch_fee_id }: TraderRow) => tradeFees(world).find(pitch_fee_id ?? 0);
  if (before && after) followPitchFee(world, after, { before: feeOfTrader(before), after: feeOfTrader(after) }, user);
});

/** What is due when was agreed by itself. */
const withDays = (clauses: Clause[], moved: (day: string) => string): Clause[] =>
  clauses.map((clause) => {
    // The day is read as UTC, so the server's time zone can't shift it by one. For a show a week
    // later, "1 June 2025" becomes "8 June 2025".
    const move = (day: string) => writeDay(moved(toApiDay(Date.parse(`${day} UTC`)))) ?? "{{show_date}}";
    return clause.key === "deposit"
      ? clause
      : { ...clause, body: clause.body.replaceAll(/\d+ [A-Z][a-z]+ \d{4}/g, move) };
  });

/** With the days that an act plays on by now, where they name those from this `first` one on, or none. */
function withShowDays(world: World, act: Act, clauses: Clause[], first = showDateOf(world, act)): Clause[] {
  // The text may name the given day or the one that dayAsPlanned makes of it, so both are looked
  // for. A day that can't be written drops out through the empty list.
  const starts = [first, dayAsPlanned(world.events.find(act.eventId)!, first)].flatMap((day) => writeDay(day) ?? []);
  // The optional end lets a range such as "14 June 2025 – 15 June 2025" be replaced as a whole,
  // instead of leaving its second half behind.
  const written = starts.map((day) => String.raw`${day}(?: – \d+ [A-Z][a-z]+ \d{4})?`);
  const named = new RegExp([...written, "{{show_date}}"].join("|"), "g");
  const party = booked(world, artists(world).find(act.talent_booking_id)!);
  // For an act on 21 and 22 June, a show clause gets the range, while a load-in clause that named
  // a single day gets "21 June 2025" alone.
  const days = writeShowDays(world, act.eventId, party) ?? "{{show_date}}";
  // In a clause about something else, such as the load-in, a day alone stays one.
  const follow = (key: string) => (name: string) =>
    /^(show|talk)$/.test(key) || /[–{]/.test(name) ? days : days.split(" – ")[0]!;
  return clauses.map((clause) =>
    clause.key === "deposit" ? clause : { ...clause, body: clause.body.replaceAll(named, follow(clause.key)) },
  );
}

/**
 * The old wording is found by "first", the day that the act played from before the change; left
 * out, the present one is used.
 */
export function followDays(world: World, act: Act, first?: string, user?: UserRow): void {
  const isTheirs = (row: ContractRow) => row.status === "draft" && row.talent_booking_id === act.talent_booking_id;
  for (const row of contracts(world).all(isTheirs)) {
    const clauses = withShowDays(world, act, row.clauses, first);
    if (!isDeepStrictEqual(clauses, row.clauses)) amend(world, CONTRACT, row, { clauses }, user);
  }
}

/** The share that an act has agreed to by now, where the contract says the one before. A flat fee follows the booking. */
function withShare(row: ContractRow, before: OfferRow, after: OfferRow): Partial<ContractRow> {
  const [was, is] = [dealSummary(before), dealSummary(after)];
  // The old summary has to stand in a clause word for word, or the draft is left alone. With a
  // flat fee nothing is done here, as withTerms follows the booking.
  if (was === is || after.deal_kind === "flat" || !row.clauses.some(({ body }) => body.includes(was))) return {};
  const clauses = row.clauses.map((clause) => ({ ...clause, body: clause.body.replaceAll(was, () => is) }));
  return { clauses, fee_cents: after.guarantee_cents, currency: after.currency };
}

export function followShare(world: World, before: OfferRow, after: OfferRow, user: UserRow): void {
  const act = artists(world).find(after.talent_booking_id ?? "");
  const isTheirs = (row: ContractRow) => row.status === "draft" && row.talent_booking_id === after.talent_booking_id;
  for (const row of act ? contracts(world).all(isTheirs) : []) {
    const said = { ...row, ...withShare(row, before, after) };
    // withTerms works on the draft that already has the new share. The act is the same on both
    // sides here, so it is the offer that can make the old and the new texts differ.
    const changed = { ...said, ...withTerms(world, said, act!, act!, before) };
    if (!isDeepStrictEqual(changed, row)) amend(world, CONTRACT, row, changed, user);
  }
}

whenPlayingChanges((world, act, were, user) => followDays(world, act, showDateOf(world, act, ...were), user));

/** A record as it was when the contract went out, as far as that is known. */
function whenSent<Row extends Pick<WorkspaceRow, "id" | "eventId">>(
  world: World,
  kind: string,
  row: Row,
  sent_at: string | null,
): Row {
  // The versions have to be in order of time. With some from 1, 5 and 9 May and a contract sent on
  // 6 May, that of 5 May is taken. If all are later the first is used, and without any the row as
  // it is now.
  const versions = versionsOf(world, kind, row);
  const then = versions.findLast(({ at }) => Date.parse(at) <= fromApiTime(sent_at ?? "")) ?? versions[0];
  return (then?.record as unknown as Row | undefined) ?? row;
}

/** What a contract that was sent says as a draft once more: names, the fee and the days follow what changed since. */
export function draftAgain(world: World, row: ContractRow): Partial<ContractRow> {
  const { eventId, talent_booking_id, sent_at, heading } = row;
  const act = artists(world).find(talent_booking_id ?? "");
  const actThen = act && whenSent(world, "talent_booking", act, sent_at);
  // How far the show day has moved since sending, in milliseconds. A missing day gives NaN, which
  // turns into 0, so no day shifts.
  const later = Date.parse(headingOf(world, eventId).event_date) - Date.parse(heading?.event_date ?? "") || 0;
  const player = { eventId, talent_booking_id: Number(talent_booking_id) };
  const setsThen = programmingItems(world)
    .all((set) => set.eventId === eventId)
    .map((set) => whenSent(world, "programming_item", set, sent_at));
  // The act's day at the time of sending, from its sets and booking as they were then. It can move
  // apart from the event, so this day becomes the act's present one, and other days shift with the
  // event.
  const wasOn = act && showDateOf(world, player, setsOf(world, player, setsThen), actThen);
  const { event_name } = headingOf(world, eventId);
  const moved = withDays(withEventName(row, heading?.event_name ?? "", event_name), (day) =>
    day === wasOn ? showDateOf(world, player) : toApiDay(Date.parse(day) + later),
  );
  const clauses = act ? withShowDays(world, player, moved) : moved;
  const unsent = { status: "draft", signatures: [], heading: null, sent_at: null, reminded_at: null };
  // The steps build on one another: the event's name and the days first, then the party's name,
  // the share and last the other terms, each reading the clauses that the one before left.
  const draft = { clauses, ...renamed({ ...row, clauses }, row.counterparty_name, partyOf(world, row)?.name) };
  const offer = offerTo(world, talent_booking_id);
  const offerThen = offer && whenSent(world, "offer", { ...offer, eventId }, sent_at);
  const said = { ...draft, ...(offerThen && withShare({ ...row, ...draft }, offerThen, offer)) };
  // The clauses have the party's new name by now, so the old booking is given it too; otherwise
  // texts with the name in them wouldn't match.
  const named = actThen && { ...actThen, display_name: act.display_name };
  const terms = named && withTerms(world, { ...row, ...said }, named, act, offerThen);
  return { ...said, ...terms, ...unsent, ...contactsNow(world, row) };
}

/** A new contract with this party, from one of the brand's templates. */
export function draftFor(world: World, eventId: string, party: Party, templateId: unknown) {
  // A template of another brand is answered like one that is gone. The draft gets the filled-in
  // texts as its clauses and the raw ones as template_clauses, by which withTerms later tells what
  // was reworded.
  const template = contractTemplates(world).find(String(templateId));
  if (!template || !templatesAt(world, eventId).includes(template))
    throw new Refusal(404, "This template doesn't exist any more");
  return {
    ...structuredClone(contractFields),
    ...party.of,
    title: template.name,
    kind: party.kind,
    counterparty_name: party.name,
    ...signerOf(party),
    contacts: party.contacts,
    fee_cents: party.fee_cents,
    currency: party.currency,
    clauses: clausesFor(world, eventId, party, template.clauses),
    template_clauses: template.clauses,
  };
}

/**
 * The table starts with a contract for each sent deal whose act is still on the event, history
 * included. Sending lies 5 days before the world's start, and for a signed deal the other party's
 * signature 4 and the organiser's 3.
 */
export const contracts = workspaceTable(contractFields, (world) =>
  dealsOf(world)
    .filter(({ has }) => has("sent"))
    .flatMap((deal) => {
      const { eventId, actId: id } = deal;
      const party = partiesAt(world, eventId).performer.find((one) => String(one.id) === id);
      // The act may have gone by the time that this is asked for.
      if (!party) return [];
      const template = templatesAt(world, eventId).find(({ kind }) => kind === party.kind);
      const at = (days: number) => toApiTime(world.startedAt.getTime() - days * DAY);
      const organiser = nameOf(world.users.find("1")!);
      const draft = draftFor(world, eventId, party, template?.id);
      const sent = { ...draft, id, eventId, status: "sent", sent_at: at(5), heading: headingOf(world, eventId) };
      const steps: [string, number, HistoryEntry["actor_kind"], string][] = [["sent", 5, "user", organiser]];
      if (!deal.has("signed")) return { ...sent, history: steps.map(toEntry), updated_at: at(5) };

      steps.push(["counterparty_signed", 4, "counterparty", deal.agent], ["fully_signed", 3, "user", organiser]);
      const sign = (who: Signature["party"], name: string, days: number, on_behalf_of: string | null): Signature => ({
        party: who,
        name,
        on_behalf_of,
        at: at(days),
        via_orin: false,
      });
      return {
        ...sent,
        status: "fully_signed",
        signatures: [sign("counterparty", deal.agent, 4, deal.name), sign("organiser", organiser, 3, null)],
        history: steps.map(toEntry),
        updated_at: at(3),
      };

      function toEntry([to_status, days, actor_kind, actor_name]: (typeof steps)[number], place: number): HistoryEntry {
        return { id: place + 1, created_at: at(days), kind: "status", to_status, actor_kind, actor_name };
      }
    }),
);

/** A draft names the day of the show that moves. */
movesWithEvent(CONTRACT, contracts, ({ status, clauses }, moved) =>
  status === "draft" ? { clauses: withDays(clauses, moved) } : {},
);

/** Also one that they have declined: they don't get the same again unasked. */
export const hasContract = (world: World, { of }: Party): boolean =>
  contracts(world).all(
    (row) => row.status !== "voided" && Object.entries(of).every(([name, id]) => row[name as keyof ContractRow] === id),
  ).length > 0;

type Actor = UserRow | { counterparty: string };

/** What changes in a contract that comes to this status, or that they are reminded of. */
export function step(world: World, row: ContractRow, to_status: string | null, actor: Actor): Partial<ContractRow> {
  // The entry is built here, but nothing is written to the row. Without a to_status it is a
  // reminder, and the status stays. The id is the length plus one: after 3 entries comes 4.
  const entry: HistoryEntry = {
    id: row.history.length + 1,
    created_at: toApiTime(world.now()),
    kind: to_status ? "status" : "reminder",
    to_status,
    actor_kind: "counterparty" in actor ? "counterparty" : "user",
    actor_name: "counterparty" in actor ? actor.counterparty : nameOf(actor),
  };
  return { ...(to_status && { status: to_status }), history: [...row.history, entry] };
}

export const remindedNow = (world: World, row: ContractRow, user: UserRow): Partial<ContractRow> => ({
  ...step(world, row, null, user),
  reminded_at: toApiTime(world.now()),
});

/**
 * Reads the event as it is now, with blanks for missing names. sendContract stores the result and
 * documentOf prefers that copy, so later changes to the event don't show in what was sent.
 */
function headingOf(world: World, eventId: string) {
  const event = world.events.find(eventId);
  return {
    organiser_name: world.brands.find(event?.ownerId)?.displayName ?? "",
    event_name: event?.displayName ?? "",
    event_date: showDayOf(world, eventId),
    venue_name: event?.venue?.displayName ?? "",
  };
}

export const documentOf = (world: World, row: ContractRow) => ({
  title: row.title,
  ...(row.heading ?? headingOf(world, row.eventId)),
  counterparty_name: row.counterparty_name,
  counterparty_company: row.counterparty_company ?? "",
  clauses: row.clauses.map((clause, place) => ({ ...clause, number: place + 1 })),
});

/** One that is cancelled later is still what both had agreed. */
export const isSignedByBoth = ({ status, signatures }: ContractRow): boolean =>
  status === "fully_signed" ||
  (status === "voided" &&
    ["counterparty", "organiser"].every((side) => signatures.some(({ party }) => party === side)));

/** The document with its signatures, as both sides keep it. */
export function htmlOf(world: World, row: ContractRow): string {
  // The html tag escapes inserted text, so a "<" in a clause shows as typed, while the nested html
  // parts stay markup. The pre-line style keeps the line breaks of a clause.
  const { title, organiser_name, counterparty_name, event_name, event_date, venue_name, clauses } = documentOf(
    world,
    row,
  );
  return html`<h1>${title}</h1>
    <p>Between ${organiser_name} and ${counterparty_name}</p>
    <p>${[event_name, writeDay(event_date), venue_name].filter(Boolean).join(" · ")}</p>
    ${clauses.map(
      ({ number, title: name, body }) =>
        html`<h2>${number}. ${name}</h2>
          <p style="white-space: pre-line">${body}</p>`,
    )}
    ${row.signatures.map(
      ({ party, name, at, on_behalf_of }) =>
        html`<p>
          Signed by ${name} for ${on_behalf_of ?? (party === "counterparty" ? counterparty_name : organiser_name)} on
          ${at} UTC
        </p>`,
    )}`.toString();
}

/** The signed document as a page of its own, to be kept as a file. */
export function signedCopyOf(world: World, row: ContractRow): string {
  const style = "body{max-width:640px;margin:40px auto;padding:0 16px;font:15px/1.5 system-ui,sans-serif}";
  // The page is a plain string, which escapes nothing by itself. A "</title>" within the title
  // would otherwise end the element early.
  const title = row.title.replaceAll("<", "&lt;");
  return `<!doctype html><title>${title}</title><style>${style}</style>${htmlOf(world, row)}`;
}

/** The links that the other party signs by. */
const linksOf = (world: World, { id }: ContractRow) =>
  links(world).all(
    (link) => link.kind === "contract" && link.subjectId === id && stateOfLink(world, link) === "active",
  );

export const stopLinksOf = (world: World, row: ContractRow): void =>
  linksOf(world, row).forEach((link) => stopLink(world, link));

/** Nobody signs any more for an event that is called off, or for an act of it whose offer fell through. */
export function stopSigning(world: World, eventId: string, actId?: string): void {
  // Without an actId, every sent contract of the event is meant. The status stays "sent", and
  // whyOff tells the team why no reminder goes out.
  const isOff = (row: ContractRow) =>
    row.eventId === eventId && row.status === "sent" && (!actId || row.talent_booking_id === Number(actId));
  for (const row of contracts(world).all(isOff)) stopLinksOf(world, row);
}

/** Why nobody is to sign what was sent, once its links were stopped. */
export function whyOff(world: World, row: ContractRow): string | undefined {
  // An active link means that it can still be signed. Without one, the reasons are tried from the
  // event down to the offer; undefined means that none applies, and a reminder may bring a new
  // link.
  if (linksOf(world, row).length) return undefined;
  if (isCancelled(world.events.find(row.eventId)!)) return "This event is cancelled.";
  if (!partyOf(world, row)) return "They are no longer on the event. Cancel this contract.";
  const isWithdrawn = offerTo(world, row.talent_booking_id)?.status === "withdrawn";
  return isWithdrawn ? "The offer to them no longer stands. Cancel this contract." : undefined;
}

const turnedAway = table<{ id: string }>();

/** Emails the link. Some mail servers turn the first email to an address away, to try that out. */
export function emailLink(world: World, row: ContractRow, subject: string, message?: unknown): void {
  const { eventId, counterparty_email: to } = row;
  if (!to) throw new Refusal(422, "Enter an email address", { code: "no_email" });
  if (/@(busy|knit-wit)\.example$/.test(to) && !turnedAway(world).find(to)) {
    turnedAway(world).add({ id: to });
    throw new Refusal(502, "The email didn't go out", { code: "send_failed" });
  }
  // An active link is used again, so the one in an earlier email keeps working. Its end is set
  // anew either way, as the event may have moved. The refusals above come first and so leave no
  // new link behind.
  const [known] = linksOf(world, row);
  const person = row.signatory_name ?? row.counterparty_name;
  const endsAt = endAfterEvent(world, eventId, 30);
  const link = known ?? makeLink(world, { kind: "contract", eventId, subjectId: row.id, person, endsAt });
  link.endsAt = endsAt;
  const act = row.talent_booking_id ? { eventId, talentBookingId: row.talent_booking_id } : undefined;
  const label = "Read and sign the contract";
  sendMessage(world, { to, subject, text: String(message ?? ""), link: { label, path: `/${link.id}` }, act });
}

/** From a draft to the other party's inbox. */
export function sendContract(world: World, row: ContractRow, user: UserRow, message?: unknown): Partial<ContractRow> {
  // The checks and the email come before anything is returned: if emailLink throws, the contract
  // stays a draft and can be sent again. A {{fee}} still open in a clause stops it as well.
  if (row.status !== "draft") throw new Refusal(409, "This contract has already been sent");
  if (!partyOf(world, row)) throw new Refusal(422, "They are no longer on the event. Cancel this contract.");
  if (placeholdersIn(row.clauses).length)
    throw new Refusal(422, "Enter the missing details first", { code: "needs_details" });
  emailLink(world, row, `${documentOf(world, row).organiser_name} has sent you a contract`, message);
  const heading = headingOf(world, row.eventId);
  return { ...step(world, row, "sent", user), heading, sent_at: toApiTime(world.now()), reminded_at: null };
}

/** The other party's answer through the link. */
export function signContract(world: World, row: ContractRow, name: string): Partial<ContractRow> {
  // Once the status has left "sent", a second answer is refused. A signatory signs on behalf of
  // the party; a party without one signs for itself, which gives null.
  if (row.status !== "sent") throw new Refusal(409, "This contract can't be signed any more");
  const on_behalf_of = row.signatory_name ? row.counterparty_name : null;
  const signature = { party: "counterparty", name, at: toApiTime(world.now()), via_orin: false, on_behalf_of } as const;
  return { ...step(world, row, "counterparty_signed", { counterparty: name }), signatures: [signature] };
}

/**
 * Keeps their reason in void_reason, the same field that voiding fills. The contract isn't closed
 * by this, as the team can still revise a declined one.
 */
export function declineContract(world: World, row: ContractRow, reason: string): Partial<ContractRow> {
  if (row.status !== "sent") throw new Refusal(409, "This contract can't be declined any more");
  const by = { counterparty: row.signatory_name ?? row.counterparty_name };
  return { ...step(world, row, "declined", by), void_reason: reason };
}
