// The documents of the opening night, of every kind and source. What they say is what their deals say.
import { createHmac } from "node:crypto";
import { newToken } from "../auth/one-time.ts";
import { DAY, HOUR } from "../clock.ts";
import { toIso } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { extractedDataFields, fieldConflictFields } from "../workspace/fields.ts";
import type { World } from "../world.ts";
import type { agentPaperFields } from "./agent-papers.ts";
import type { documentFields, documentFilingFields } from "./documents.ts";
import { paperKindOf, readPaper } from "./paper-reader.ts";
import { dealsOf, type Deal } from "./seed-deals.ts";

/**
 * A paper as it is written down here, before seeded gives it an id, a time of arrival and what
 * readPaper finds in its text. Without a source it counts as "manual" in seedDocuments.
 */
interface Paper {
  name: string;
  text: string;
  source?: "email_attachment" | "mailbox_sync" | "public_api";
  /**
   * Left out for papers of the event itself. These get no agent paper, and a filing only if they
   * are archived.
   */
  actId?: string;
  /** Where it is filed, if what it is doesn't tell. */
  section?: "finance";
  isArchived?: boolean;
  /**
   * Seeded as "failed", without the kind, summary and time of reading that the others carry.
   */
  isBroken?: boolean;
}

/**
 * 450_000 becomes "£4,500". The pound sign fits because papersOf keeps to event 101, where no deal
 * names another currency.
 */
const pounds = (minor: number) => `£${(minor / 100).toLocaleString("en-GB")}`;

/**
 * The wording is more than decoration: readPaper goes through it, and the facts it finds become
 * the extracted data. For act 1 the fee of £4,500 gives a deposit and a balance of £2,250 each.
 */
const contractOf = ({ name, fee, deposit, depositDue, balanceDue, agent, agentEmail }: Deal): string =>
  `Performance agreement

Artist: ${name}
Fee: ${pounds(fee)}
Deposit: ${pounds(deposit)}, due ${depositDue}
Balance: ${pounds(fee - deposit)}, due ${balanceDue}
Show date: ${balanceDue}
Exclusivity: no other show within 40 km for 60 days (clause 7)
Merchandise: the artist sells their own and keeps the takings
Cancellation: the deposit is kept if the artist cancels within 30 days
Agent: ${agent}, ${agentEmail}`;

/**
 * Counted from the party and not from the act's own lists in seed-line-up.ts: a party of 7 asks
 * for 8 wedges, 7 hot meals and 7 towels.
 */
const riderOf = ({ name, party }: Deal): string =>
  `${name}: rider

Technical
- ${party + 1} × monitor wedges
- 2 × DI boxes
- 1 × drum riser

Hospitality
- ${party} × hot meals
- 12 × still water
- ${party} × towels

Accommodation: ${party} single rooms close to the venue
Ground transport: one van from the station`;

const invoiceOf = ({ name, deposit, depositDue, agent, agentEmail }: Deal): string =>
  `Invoice for ${name}

Deposit: ${pounds(deposit)}, due ${depositDue}
Contact: ${agent}, ${agentEmail}`;

/**
 * These ten come first in papersOf, so they have the ids 1 to 10 whatever the deals are.
 */
const EVENT_PAPERS: Paper[] = [
  { name: "Public liability insurance.pdf", text: "Insurance: public liability up to £5,000,000" },
  { name: "Premises permit.pdf", text: "Premises permit for 830 people until 23:30." },
  { name: "Floor plan.pdf", text: "Main Hall, Quay Room, Balcony Bar and Boiler Room." },
  {
    name: "Production budget.csv",
    text: "Item,Amount\nSound,3200\nLights,1850\nStage hands,960",
    source: "public_api",
  },
  { name: "Guest list.csv", text: "Name,Places\nTobias Okafor,2\nHana Sato,1", source: "public_api" },
  { name: "Press release.pdf", text: "Lantern Hall opens its winter season with six acts on four stages." },
  { name: "PA hire proposal.pdf", text: "Total: £1,480 for two days", source: "mailbox_sync" },
  { name: "Travel manifest.pdf", text: "Pickup: 15:20 at Temple Meads, seven people", source: "mailbox_sync" },
  { name: "Receipt gaffer tape.pdf", text: "Total: £86.40", isArchived: true },
  { name: "Scan 0417.pdf", text: "", source: "email_attachment", isBroken: true },
];

function papersOf(world: World): Paper[] {
  const deals = dealsOf(world).filter(({ eventId }) => eventId === "101");
  // What an act has sent follows from how far its deal is. Acts 1 to 3 have a contract, a rider
  // and an invoice, act 4 a contract and a rider, and act 6 just a rider. Act 5, accepted but not
  // sent, is the one with a fee letter, which seedFieldConflicts needs.
  const ofActs = deals.flatMap((deal): Paper[] => {
    const { name, actId, has } = deal;
    return [
      ...(has("sent") ? [{ name: `${name} contract.pdf`, text: contractOf(deal), actId }] : []),
      ...(has("sent") || !has("accepted")
        ? []
        : [
            {
              name: `${name} fee letter.pdf`,
              text: "Fee: £1,350, travel included",
              actId,
              section: "finance" as const,
            },
          ]),
      { name: `${name} rider.pdf`, text: riderOf(deal), actId, source: "email_attachment" },
      ...(has("signed")
        ? [{ name: `${name} deposit invoice.pdf`, text: invoiceOf(deal), actId, source: "mailbox_sync" as const }]
        : []),
    ];
  });
  const [first, second] = deals;
  return [
    ...EVENT_PAPERS,
    { name: `${first!.name} stage plot.pdf`, text: "Drums at the back, two guitars in front.", actId: first!.actId },
    { name: `${second!.name} setlist.pdf`, text: "Eleven songs, 45 minutes.", actId: second!.actId },
    ...ofActs,
  ];
}

/** The papers with their ids, the oldest first; one came every few hours. */
const seeded = (world: World) =>
  papersOf(world).map((paper, place, all) => {
    // Spreads the papers evenly from 20 days before the start. As place / all.length stays below
    // 1, even the last one came more than a day before it.
    const arrived = world.startedAt.getTime() - 20 * DAY + (place / all.length) * 19 * DAY;
    // The place in the list is the id, and the seeds below all work it out anew, so papersOf has
    // to give the same order each time. A paper added in the middle moves the ids after it.
    const id = String(place + 1);
    return { ...paper, ...readPaper(paper.name, paper.text), id, arrived, readAt: toIso(arrived + HOUR / 20) };
  });

/**
 * Made once, when the module loads, so that seedDocuments, seedAgentPapers and seededPaper arrive
 * at the same address for a paper. An address made with another key finds nothing.
 */
const KEY = newToken();

/** Whoever has one paper's address can't tell another's from it. */
const secretOf = (world: World, id: string) =>
  createHmac("sha256", KEY).update(`${world.startedAt.getTime()}-${id}`).digest("hex");

/** The paper whose address ends like this. */
export const seededPaper = (world: World, secret: string) =>
  seeded(world).find(({ id }) => secretOf(world, id) === secret);

export const seedDocuments: Seed<typeof documentFields> = (world) =>
  seeded(world).map(({ id, name, text, source = "manual", kind, summary, arrived, readAt, isBroken }) => ({
    id,
    eventId: "101",
    title: name,
    original_filename: name,
    size_bytes: 18_000 + text.length * 97,
    download_url: `/api/document-files/${secretOf(world, id)}`,
    source_type: source,
    created_at: toIso(arrived),
    ...(isBroken
      ? { status: "failed", recovery_attempts: 2 }
      : { status: "analyzed", ai_document_type: kind, ai_summary: summary, ai_analyzed_at: readAt }),
  }));

/**
 * Papers of the event that aren't archived get no row here. The archived receipt does, with
 * "event" as its subject and no reference.
 */
export const seedDocumentFilings: Seed<typeof documentFilingFields> = (world) =>
  seeded(world)
    .filter(({ actId, isArchived }) => actId || isArchived)
    .map(({ id, actId = null, section = null, isArchived = false, arrived }) => ({
      id,
      eventId: "101",
      document_id: Number(id),
      section_key: section,
      subject_kind: actId ? "artist" : "event",
      subject_ref: actId,
      archived: isArchived,
      updated_at: toIso(arrived),
    }));

/**
 * The last two digits are the fact's place, so the first fact of paper 13 is "1300" and can't
 * clash with another paper's, up to a hundred facts each.
 */
export const seedExtractedData: Seed<typeof extractedDataFields> = (world) =>
  seeded(world).flatMap(({ id, facts, readAt }) =>
    facts.map((fact, place) => ({
      ...fact,
      id: `${id}${String(place).padStart(2, "0")}`,
      eventId: "101",
      document_id: Number(id),
      extracted_at: readAt,
    })),
  );

/** How far the seeded acts' files are. */
const PAPER_STATES: Record<string, Record<string, string>> = {
  "1": { contract: "applied", tech_rider: "applied", invoice: "applied" },
  "2": { contract: "applied", tech_rider: "confirmed", invoice: "applied" },
  "3": { contract: "applied", tech_rider: "applied", invoice: "confirmed" },
  "4": { contract: "confirmed", tech_rider: "confirmed" },
};

export const seedAgentPapers: Seed<typeof agentPaperFields> = (world) =>
  seeded(world).flatMap(({ id, actId, name, text, arrived, source }) => {
    const suggested_kind = paperKindOf(name, text);
    const deal = dealsOf(world).find((each) => each.actId === actId);
    // Leaves out the event's papers, which have no deal, those of act 6, whose deal is only
    // offered, and those whose kind is unknown or some "other".
    if (!deal?.has("accepted") || !suggested_kind || /other/.test(suggested_kind)) return [];
    // An act or kind that PAPER_STATES doesn't list is "found", as with all of act 5's. Then kind
    // stays null and there is just the suggestion.
    const status = PAPER_STATES[deal.actId]?.[suggested_kind] ?? "found";
    const file_url = `/api/document-files/${secretOf(world, id)}`;
    // A sender is named only for papers with a source, so the contracts, which have none, come
    // without one. Applied contracts also serve as the signed copy.
    return {
      id,
      eventId: deal.eventId,
      talent_booking_id: Number(actId),
      filename: name,
      kind: status === "found" ? null : suggested_kind,
      suggested_kind,
      status,
      ...(source && { source: "email", sender_name: deal.agent, sender_email: deal.agentEmail }),
      received_at: toIso(arrived),
      facts_state: "read",
      text,
      file_url,
      ...(status === "applied" && suggested_kind === "contract" && { signed_copy_url: file_url }),
    };
  });

/** An act's letter asks for more than its booking says. */
export const seedFieldConflicts: Seed<typeof fieldConflictFields> = (world) => {
  // Relies on act 5 staying at "accepted". With its deal a step further there would be no letter,
  // and seeding would fail here.
  const letter = seeded(world).find(({ name }) => name.endsWith("fee letter.pdf"))!;
  const { actId, fee, currency } = dealsOf(world).find((deal) => deal.actId === letter.actId)!;
  // The fee has to be the first fact read from the letter. It says £1,350, against 120_000 / 100 =
  // 1,200 in the booking.
  const { amount } = letter.facts[0]!.entity_value;
  const source = { source_document_id: Number(letter.id), source_document_name: letter.name, confidence: 0.97 };
  return [
    {
      id: "1",
      eventId: "101",
      field_definition_id: "fd-booking-fee_amount",
      field: { key: "fee_amount", label: "Performance fee", data_type: "currency" },
      entity_id: Number(actId),
      candidates: [
        { value: { amount, currency }, ...source, extracted_at: letter.readAt },
        { value: { amount: fee / 100, currency }, extracted_at: toIso(world.startedAt) },
      ],
      detected_at: letter.readAt,
    },
  ];
};
