/*
 * Serves the page where an act's team reads and fills in its advance, reached by a token link.
 * Each request first turns the token into a link and the advance it points to, and what may be
 * seen or changed follows from those two. Plain changes share one helper, which merges query and
 * body, runs the change under the request's key and answers with the part of the page it touched.
 * Uploads and contract answers have handlers of their own, because they have more to await before
 * or while they write.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addSectionFile, addSource, peopleIn } from "../artists/advance-answers.ts";
import { collaboratorOf, inviteTeammate, sectionsFor } from "../artists/advance-links.ts";
import {
  addPeople,
  allowancesOf,
  askForMore,
  change,
  changePerson,
  current,
  needOpen,
  refusal,
  removePerson,
  saveSection,
  withChanged,
  type PersonValues,
} from "../artists/advance-writes.ts";
import {
  advances,
  fieldsOf,
  missingIn,
  performanceOf,
  type Ask,
  type AdvanceRow,
  type AdvanceSection,
  type Collaborator,
} from "../artists/advances.ts";
import { artists } from "../artists/artists.ts";
import { contracts } from "../artists/contracts.ts";
import { fileIn, readableText } from "../artists/document-files.ts";
import { DAY } from "../clock.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { toApiTime } from "../times.ts";
import { answerContract, showToSigner } from "./contract.ts";
import { headerWithPlace, makeDemoLinks, openLink, type LinkRow } from "./links.ts";

/** Where an act's team fills in its advance. */
export function addAdvanceLink({ app, world }: Api): void {
  const endsAt = new Date(+world.startedAt + 14 * DAY);
  makeDemoLinks(world, { kind: "advance", eventId: "101", subjectId: "3", person: "Owen Tasker", endsAt });
  const path = "/api/links/advance/:token";

  // The link's subject is the advance's id. Each handler calls this first, before it reads a body.
  function opened(c: Context): { link: LinkRow; row: AdvanceRow } {
    const link = openLink(c, "advance");
    const row = advances(world).find(link.subjectId);
    if (!row) throw new Refusal(404, "This advance doesn't exist any more");
    return { link, row };
  }

  /** A contract tells the fee: only whoever it was sent to sees it. */
  const contractsFor = (row: AdvanceRow, link: LinkRow) =>
    contracts(world).all(
      ({ talent_booking_id, status, counterparty_email }) =>
        talent_booking_id === row.talent_booking_id &&
        /^(sent|counterparty_signed|declined)$/.test(status) &&
        counterparty_email === collaboratorOf(world, row, link)?.email,
    );

  // allowancesOf holds both parts: its party summary goes out with the people, its items and
  // requests separately. A change can then answer with just the part it is about.
  const partyOf = (row: AdvanceRow) => ({ people: row.party, summary: allowancesOf(world, row).party });
  const allowancesFor = (row: AdvanceRow) => {
    const { items, requests } = allowancesOf(world, row);
    return { items, requests };
  };

  // needs_changes wins over what the contact ticked off: the section shows as incomplete and
  // needed again, even with no field missing. Otherwise it is needed while it is neither complete
  // nor confirmed and lacks a field. Files that didn't come from the contact are left out.
  function showSection(row: AdvanceRow, section: AdvanceSection) {
    const fields = fieldsOf(world, row, section);
    const missing = missingIn(section, fields);
    return {
      key: section.section_key,
      label: section.label,
      fields,
      missing_fields: missing,
      files: section.files
        .filter(({ from_contact }) => from_contact)
        .map(({ id, name, sensitive }) => ({ id, name, sensitive })),
      contact_complete: section.contact_complete && section.status !== "needs_changes",
      is_needed:
        section.status === "needs_changes" ||
        (!section.contact_complete && section.status !== "confirmed" && missing.length > 0),
      version: section.version,
    };
  }

  app.get(path, (c) => {
    const { link, row } = opened(c);
    const act = artists(world).find(row.talent_booking_id);
    const sections = sectionsFor(world, row, link).map((section) => showSection(row, section));
    const header = headerWithPlace(world, link);
    return c.json({
      data: {
        ...header,
        performer: {
          name: act?.display_name,
          kind: act?.participant_kind ?? "artist",
          performance_at: header.event.date && performanceOf(world, row),
        },
        collaborator: { name: link.person },
        advance: { signed_off: !!row.signed_off_at, due_date: row.due_date },
        still_needed: sections.filter((section) => section.is_needed).map(({ key, label }) => ({ key, label })),
        sections: sections.map(({ is_needed: _, ...section }) => section),
        allowances: allowancesFor(row),
        party: partyOf(row),
        files_for_orin: row.sources
          .filter(({ given_at }) => given_at)
          .map(({ id, filename, status, given_at }) => ({
            id,
            filename,
            status: /^(queued|reading)$/.test(status) ? "reading" : "read",
            created_at: given_at,
          }))
          .toReversed(),
        contracts: contractsFor(row, link).map((contract) => showToSigner(world, contract)),
        link: { expires_at: link.endsAt && toApiTime(link.endsAt) },
      },
    });
  });

  interface Asked {
    link: LinkRow;
    row: AdvanceRow;
    sent: Record<string, unknown>;
    c: Context;
  }
  /** A change, which answers with the part of the page that it is about. */
  const on = (method: "POST" | "PATCH" | "DELETE", sub: string, act: (asked: Asked) => object | void) =>
    app.on(method, `${path}/${sub}`, async (c) => {
      const found = opened(c);
      // Query values count too, so expected_version can come in the address; where the body names
      // the same field, the body wins.
      const sent = { ...c.req.query(), ...(await readAttributes(c)) };
      // act isn't awaited, so whatever it needs from the request has to be read by now. An act
      // that returns nothing answers with {}.
      return c.json({ data: oncePerRequestKey(c, world, () => act({ ...found, sent, c }) ?? {}, sent) });
    });

  // Searches the same sections that the page shows for this link, so a change can't reach one that
  // the page leaves out. Completing and uploading give no expected version.
  function sectionFor({ link, row, c }: Omit<Asked, "sent">, expected?: unknown): AdvanceSection {
    const section = sectionsFor(world, row, link).find(({ section_key }) => section_key === c.req.param("key"));
    return current(section, "section_not_found", expected);
  }
  on("PATCH", "sections/:key", (asked) => {
    // Editing a section that was marked complete sends it to received, from confirmed or
    // needs_changes alike. One not yet complete keeps its status, so an edit alone doesn't clear
    // needs_changes.
    const section = sectionFor(asked, asked.sent.expected_version);
    // What was done is looked at again.
    const status = section.contact_complete ? "received" : section.status;
    saveSection(
      world,
      asked.row,
      section,
      { fields: asked.sent.fields as AdvanceSection["fields"], status },
      "collaborator",
    );
  });
  // Both are set at once: with the status still at needs_changes, contact_complete alone would
  // leave the section on the list of what is still needed.
  on("POST", "sections/:key/complete", (asked) =>
    saveSection(world, asked.row, sectionFor(asked), { status: "received", contact_complete: true }, "collaborator"),
  );

  /** A file that is sent, with what can be read in it. */
  async function fileOf(c: Context) {
    const file = await fileIn(c);
    // Name and size stand for the file as what was sent under the request's key.
    return { file, text: (await readableText(file)) ?? null, key: { name: file.name, size: file.size } };
  }
  app.post(`${path}/sections/:key/files`, async (c) => {
    const found = { ...opened(c), c };
    const { file, text, key } = await fileOf(c);
    const sensitive = (await c.req.parseBody()).sensitive === "1";
    // A sensitive file goes in without its text, even where the text could be read.
    const arrival = { file, sensitive, text: sensitive ? null : text };
    const add = () => addSectionFile(world, found.row, sectionFor(found), arrival, "collaborator");
    oncePerRequestKey(c, world, add, key);
    return c.json({ data: {} }, 201);
  });
  app.post(`${path}/files`, async (c) => {
    const { row } = opened(c);
    const { file, text, key } = await fileOf(c);
    // given_at puts the file on the page: files_for_orin lists just the sources that have one.
    const given = { kind: "file", filename: file.name, text, given_at: toApiTime(world.now()) } as const;
    oncePerRequestKey(c, world, () => addSource(world, row, given, "collaborator"), key);
    return c.json({ data: {} }, 201);
  });

  // The act gets no advance to change: the people found in the text go back to the sender, and
  // adding them takes a POST to party.
  on("POST", "party/preview", ({ sent }) => ({ people: peopleIn(String(sent.text ?? "")) }));
  on("POST", "party", ({ row, sent }) => {
    addPeople(world, row, sent.people as PersonValues[], "collaborator");
    return partyOf(row);
  });
  // An id that isn't a number becomes NaN, which equals nothing, so it is treated like an unknown
  // person.
  const personOf = ({ row, sent, c }: Asked) =>
    current(
      row.party.find(({ id }) => id === Number(c.req.param("person"))),
      "person_not_found",
      sent.expected_version,
    );
  on("PATCH", "party/:person", (asked) => {
    changePerson(world, asked.row, personOf(asked), asked.sent, "collaborator");
    return partyOf(asked.row);
  });
  on("DELETE", "party/:person", (asked) => {
    removePerson(world, asked.row, personOf(asked), "collaborator");
    return partyOf(asked.row);
  });

  on("POST", "asks", ({ row, sent, link }) => {
    const { kind, quantity, reason = "" } = sent as Partial<Ask>;
    askForMore(world, row, { kind: kind ?? "", quantity: Number(quantity), reason }, link.person);
    return allowancesFor(row);
  });
  on("POST", "asks/:ask/withdraw", ({ row, link, c }) => {
    // needOpen comes first because this act calls change directly. A request that was decided is
    // refused before the names are compared, so already_decided wins over not_your_request.
    needOpen(row);
    const ask = current(
      row.requests.find(({ id }) => id === Number(c.req.param("ask"))),
      "request_not_found",
      undefined,
    );
    if (ask.status !== "pending") throw refusal("already_decided", 409);
    if (ask.requested_by_name !== link.person) throw refusal("not_your_request");
    change(world, row, "collaborator", { requests: withChanged(row.requests, ask.id, { status: "withdrawn" }) });
    return allowancesFor(row);
  });

  on("POST", "teammates", ({ row, link, sent }) => {
    const { name } = inviteTeammate(world, row, link, sent as Partial<Collaborator>);
    return { invited: { name } };
  });

  app.on("POST", [`${path}/contracts/:id/sign`, `${path}/contracts/:id/decline`], async (c) => {
    const { row, link } = opened(c);
    // Looks through what contractsFor lets this link see, so a contract sent to another address
    // gets the same 404 as one that doesn't exist.
    const contract = contractsFor(row, link).find(({ id }) => id === c.req.param("id"));
    if (!contract) throw new Refusal(404, "This contract isn't here any more");
    // answerContract tells signing from declining by the end of the path, so both routes can share
    // this handler. The same row is shown afterwards, which counts on it having been changed in
    // place.
    await answerContract(c, world, contract);
    return c.json({ data: showToSigner(world, contract) });
  });
}
