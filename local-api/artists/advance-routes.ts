/*
 * Serves the advance sheets of an event's acts: showing them, changing them and counting how far
 * they are. A request first finds its sheet through `rowFor`, which checks the user's right and
 * the event. Changes then mostly run through `on`, which merges what was sent, guards against
 * repeats and answers with the sheet as it now stands. The writing itself is left to `change` and
 * its relatives, while status, missing fields and what a user may see are worked out at each
 * showing. Sheets come into being through `prepareAll`, by a route or by the regular list.
 */
import type { Context } from "hono";
import { isPassport } from "../../src/artists/document-kinds.ts";
import { readAttributes } from "../answers.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { toApiTime } from "../times.ts";
import { showRecord } from "../workspace/changes.ts";
import { addCollection, amend, enter } from "../workspace/collection.ts";
import { offerRegularly } from "../workspace/regular-lists.ts";
import { addTile } from "../workspace/tiles.ts";
import type { UserRow, World } from "../world.ts";
import {
  acceptAnswers,
  addSectionFile,
  addSource,
  answersOf,
  lastTimeOf,
  peopleIn,
  readAgain,
  readLastTime,
  rejectAnswers,
} from "./advance-answers.ts";
import { askFor, contactIn, contactOf, linkOf, stopLinksTo, type Request } from "./advance-links.ts";
import { addAdvanceTemplateRoutes, applyTemplate } from "./advance-templates.ts";
import {
  addPeople,
  allowancesOf,
  change,
  changePerson,
  current,
  needOpen,
  refusal,
  removePerson,
  saveSection,
  sectionOf,
  withAllowance,
  withChanged,
  type PersonValues,
  type SectionPatch,
} from "./advance-writes.ts";
import {
  ADVANCE,
  advances,
  daysToShow,
  fieldsOf,
  knownAnswers,
  lastIdsOf,
  missingIn,
  newAdvance,
  newSection,
  nextId,
  performanceOf,
  type AdvanceFile,
  type AdvanceRow,
  type AdvanceSection,
  type Collaborator,
} from "./advances.ts";
import { isAgreed, offerTo } from "../venue-operations/offers.ts";
import { artists } from "./artists.ts";
import { fileIn, readableText } from "./document-files.ts";

/**
 * Skipped sections count neither for the status nor for the totals in the list.
 */
const neededOf = ({ sections }: AdvanceRow) => sections.filter(({ skipped }) => !skipped);

/**
 * Worked out from the sections at each call, so nothing has to be kept in step. A signed-off sheet
 * stays so whatever its sections say.
 */
function statusOf(row: AdvanceRow): string {
  const needed = neededOf(row);
  if (row.signed_off_at) return "signed_off";
  // `every` is true of an empty list. Without the check of the length, a sheet with all sections
  // skipped would be ready for sign-off; as it is, it counts as "not_started".
  if (needed.length && needed.every(({ status }) => status === "confirmed")) return "ready_for_signoff";
  return needed.some(({ status }) => status !== "not_started") ? "in_progress" : "not_started";
}

const pendingAsks = ({ requests }: AdvanceRow) => requests.filter(({ status }) => status === "pending").length;

/** Whether the next step is the event team's. */
const needsLook = (row: AdvanceRow) =>
  !row.signed_off_at &&
  (statusOf(row) === "not_started" ||
    pendingAsks(row) > 0 ||
    answersOf(row).length > 0 ||
    neededOf(row).some(({ status }) => status === "received"));

const ofEvent = (world: World, eventId: string) => advances(world).all((row) => row.eventId === eventId);

/** Every act on the line-up gets a sheet. */
function prepareAll(world: World, eventId: string): number {
  // Safe to repeat, since acts that have a sheet are passed over: with five acts and three sheets
  // it adds two, and the next call adds none. Booking ids are text, but the sheet keeps a number,
  // hence `Number`.
  const known = new Set(ofEvent(world, eventId).map((row) => row.talent_booking_id));
  const fresh = artists(world).all((act) => act.eventId === eventId && !known.has(Number(act.id)));
  for (const { id } of fresh) enter(world, ADVANCE, advances, newAdvance(world, eventId, Number(id)));
  return fresh.length;
}

/** What the accepted offer gives, such as "4 guest list places, 3 rooms"; of meals and drinks, how many a person. */
function offered(world: World, row: AdvanceRow) {
  // An offer that isn't agreed gives nothing, the same as no offer or one without hospitality.
  const offer = offerTo(world, row.talent_booking_id);
  const text = offer && isAgreed(offer) ? (offer.hospitality ?? "") : "";
  // "4 guest list places, 2 meals a person" gives 4 `guests` and 2 `meals`. Plain "2 meals" gives
  // nothing, as it doesn't say that each person gets them. The "s" is put on afterwards because
  // the pattern catches the bare word.
  return [...text.matchAll(/(\d+) (guest|room|night|(?:meal|drink)(?=s? a person))/g)].map(([, count, kind]) => ({
    kind: `${kind}s`,
    quantity: Number(count),
  }));
}

offerRegularly("advancing_status", {
  name: "Advancing status",
  slug: "advancing",
  hasPeoplesNames: false,
  rowsOf(world, eventId, withContacts) {
    // Whoever was booked since somebody last opened the section needs it most.
    prepareAll(world, eventId);
    return ofEvent(world, eventId).map((row) => {
      // Both totals below leave out skipped sections, so "Confirmed" can reach "Sections" although
      // some were never filled in.
      const needed = neededOf(row);
      const contact = row.collaborators.find(({ is_main }) => is_main);
      return {
        Performer: artists(world).find(row.talent_booking_id)?.display_name,
        Status: statusOf(row).replaceAll("_", " "),
        Confirmed: needed.filter(({ status }) => status === "confirmed").length,
        Sections: needed.length,
        Due: row.due_date,
        ...(withContacts && { Contact: contact?.name, Email: contact?.email }),
      };
    });
  },
});

export function addAdvanceRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/advances";

  // Answers about payment are dropped for whoever may not see the finances. The count on the sheet
  // comes through here as well, so it doesn't give away that there are some.
  const answersFor = (row: AdvanceRow, user: UserRow) => {
    const seesFinances = may(world, user, "event.finances", row.eventId);
    return answersOf(row).filter(({ section_key }) => seesFinances || section_key !== "payment");
  };
  // What the stored sheet gets on its way out. The keys set to undefined at the end are left out
  // of JSON; answers, sources and party have reads of their own.
  function also(_: World, row: AdvanceRow, user: UserRow) {
    const act = artists(world).find(row.talent_booking_id);
    const seesFinances = may(world, user, "event.finances", row.eventId);
    const seesContent = may(world, user, "event.extractedData", row.eventId);
    // A sensitive file needs the right to the finances and a passport the right to extracted data,
    // so a sensitive passport needs both. Without them the file is still listed, but with an empty
    // address.
    const mayOpen = (file: AdvanceFile) => (seesFinances || !file.sensitive) && (seesContent || !isPassport(file));
    const sections = row.sections.map((section) => {
      const fields = fieldsOf(world, row, section);
      // `missing_fields` goes by the real fields even where those of payment are hidden. Otherwise
      // somebody without the right to the finances would be told that all of them are missing.
      return {
        ...section,
        fields: section.section_key === "payment" && !seesFinances ? {} : fields,
        missing_fields: missingIn(section, fields),
        files: section.files.map((file) => ({ ...file, url: mayOpen(file) ? file.url : "" })),
      };
    });
    // `contactOf` falls back to the act's own name, so the booking is asked first whether it names
    // a person or an email at all. A phone number alone suggests nobody.
    const booked = act && (act.primary_contact_name || act.primary_contact_email) ? contactOf(act) : undefined;
    const role = act?.primary_contact_name ? "agent" : "";
    return {
      performer_name: act?.display_name ?? "",
      participant_kind: act?.participant_kind ?? "artist",
      performance_at: performanceOf(world, row),
      days_to_show: daysToShow(world, row),
      status: statusOf(row),
      sections,
      collaborators: row.collaborators.map((each) => ({ ...each, link: linkOf(world, row, each) })),
      suggested_contacts: booked && !contactIn(row, booked) ? [{ ...booked, role, source: "booking" }] : [],
      history: row.history.toReversed(),
      answers_to_check: answersFor(row, user).length,
      asks_for_more: pendingAsks(row),
      answers: undefined,
      sources: undefined,
      party: undefined,
      former: undefined,
      last_ids: undefined,
    };
  }
  // Just list and read: a sheet is created by `prepareAll` and changed by the routes below, each
  // with its own checks.
  addCollection<AdvanceRow>(api, {
    path: "advances",
    kind: ADVANCE,
    section: "advancing",
    table: advances,
    only: ["list", "read"],
    also,
  });
  // Counts acts without a sheet but makes none. With five acts, three sheets, one signed off and
  // one that needs a look, it shows 1 of 5 done and 1 + 2 = 3 that need attention.
  addTile("advancing", (_, eventId) => {
    const rows = ofEvent(world, eventId);
    const prepared = new Set(rows.map((row) => row.talent_booking_id));
    // They get their sheet once somebody opens the section.
    const waiting = artists(world).all((act) => act.eventId === eventId && !prepared.has(Number(act.id))).length;
    const total = rows.length + waiting;
    const done = rows.filter((row) => row.signed_off_at).length;
    return { count: total, done, total, needsAttention: rows.filter(needsLook).length + waiting };
  });

  // Looking needs "event.workspace", and routes that change something ask for "event.edit".
  function rowFor(c: Context, right: "event.edit" | "event.workspace" = "event.workspace"): AdvanceRow {
    const event = eventFor(c, right);
    const row = advances(world).find(c.req.param("id"));
    // A sheet that doesn't exist and one of another event get the same answer, so an id alone
    // never opens a sheet through the wrong event.
    if (row?.eventId !== event.id) throw refusal("not_found", 404);
    return row;
  }

  app.post(`${path}/prepare`, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    return c.json({ data: { created: prepareAll(world, eventId) } });
  });

  // What a change works with; `sent` holds the query and the body together.
  interface Asked {
    row: AdvanceRow;
    sent: Record<string, unknown>;
    user: UserRow;
    c: Context;
  }

  /** A change below an advance. It answers with the advance, unless it gives something else. */
  function on(method: "POST" | "PATCH" | "DELETE", sub: string, act: (asked: Asked) => object | void) {
    // `act` has to finish without awaiting, because a promise would itself be taken for the
    // answer. Routes that read a file therefore stand apart and await before they write.
    app.on(method, `${path}/:id/${sub}`, async (c) => {
      const row = rowFor(c, "event.edit");
      const user = userFor(c, "signedIn");
      // The body wins over a query value of the same name. A DELETE without a body can give its
      // `expected_version` in the query.
      const sent = { ...c.req.query(), ...(await readAttributes(c)) };
      // The sheet is shown after `act` has run, so the answer has the new state. It is run through
      // `oncePerRequestKey` below, so everything that writes belongs inside.
      const carryOut = () => act({ row, sent, user, c }) ?? showRecord(world, user, row, ADVANCE);
      return c.json({ data: oncePerRequestKey(c, world, carryOut, sent) });
    });
  }
  const read = (sub: string, show: (row: AdvanceRow, user: UserRow) => object) =>
    app.get(`${path}/:id/${sub}`, (c) => c.json({ data: show(rowFor(c), userFor(c, "signedIn")) }));

  on("PATCH", "due-date", ({ row, sent, user }) => {
    needOpen(row);
    // An empty date is kept as null, which means that none is set.
    change(world, row, user, { due_date: (sent.due_date as string) || null }, { kind: "due_date_changed" });
  });
  on("POST", "sign-off", ({ row, user }) => {
    needOpen(row);
    change(world, row, user, { signed_off_at: toApiTime(world.now()) }, { kind: "signed_off" });
  });
  // Clears the time that `statusOf` goes by, so the status follows from the sections again. Unlike
  // the sign-off, it doesn't call `needOpen`.
  on("POST", "reopen", ({ row, user }) => change(world, row, user, { signed_off_at: null }, { kind: "reopened" }));

  // Orin fills in what the event knows and the sheet doesn't.
  on("POST", "prefill", ({ row }) => {
    needOpen(row);
    const known = knownAnswers(world, row);
    // Compares with the fields as they are shown, so a value that somebody gave is not
    // overwritten. Skipped sections and those with nothing to add drop out here and get no entry
    // in the history.
    const filled = row.sections.flatMap((section) => {
      const names = Object.keys(known[section.section_key] ?? {}).filter(
        (name) => !fieldsOf(world, row, section)[name],
      );
      return section.skipped || !names.length ? [] : { section, names };
    });
    const sections = row.sections.map((section) => {
      const names = filled.find((each) => each.section === section)?.names ?? [];
      const pick = (valueOf: (name: string) => string) =>
        Object.fromEntries(names.map((name) => [name, valueOf(name)]));
      // The marks in `orin_fields` let a later answer replace these values without being taken for
      // one against the team's own. The version rises just where something was filled in, so open
      // edits of other sections don't clash.
      return {
        ...section,
        fields: { ...section.fields, ...pick((name) => known[section.section_key]![name]!) },
        orin_fields: { ...section.orin_fields, ...pick(() => "") },
        version: section.version + (names.length ? 1 : 0),
      };
    });
    change(world, row, "orin", { sections }, ...filled.map(({ section }) => ({ kind: "prefilled", section })));
    // Counts fields, not sections: two in one section and one in another make 3. This takes the
    // place of the sheet as the answer.
    return { filled: filled.flatMap(({ names }) => names).length };
  });

  on("POST", "sections", ({ row, sent, user }) => {
    needOpen(row);
    const label = String(sent.label ?? "").trim();
    if (!label) throw refusal("section_name_required");
    // Skipped sections count towards the 40 too.
    if (row.sections.length >= 40) throw refusal("too_many_sections");
    const section = newSection(nextId(row.sections), { label });
    change(world, row, user, { sections: [...row.sections, section] }, { kind: "section_added", section });
  });
  on("PATCH", "sections/:section", ({ row, sent, user, c }) => {
    const section = sectionOf(row, c.req.param("section"), sent.expected_version);
    saveSection(world, row, section, sent as SectionPatch, user);
  });
  on("PATCH", "sections/:section/plan", ({ row, sent, user, c }) => {
    needOpen(row);
    const section = sectionOf(row, c.req.param("section"), sent.expected_version);
    // What wasn't sent stays as it is. A date sent as null is not replaced by the default, and so
    // takes the section's date away.
    const { skipped = section.skipped, due_date = section.due_date } = sent as Partial<AdvanceSection>;
    if (due_date && !/^\d{4}-\d\d-\d\d$/.test(due_date)) throw refusal("invalid_date");
    // The history gets one entry: if both were changed, it tells of the skipping or restoring and
    // not of the date.
    const kind = skipped === section.skipped ? "due_date_changed" : skipped ? "section_skipped" : "section_restored";
    const sections = withChanged(row.sections, section.id, { skipped, due_date });
    change(world, row, user, { sections }, { kind, section });
  });
  app.post(`${path}/:id/sections/:section/files`, async (c) => {
    const row = rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    needOpen(row);
    const section = sectionOf(row, c.req.param("section"));
    const file = await fileIn(c);
    const sensitive = (await c.req.parseBody()).sensitive === "1";
    // The text of a sensitive file isn't even read here, so none can be passed on.
    const text = sensitive ? null : ((await readableText(file)) ?? null);
    // File and text are ready by now, since this part must run through in one go under the request
    // key.
    const add = () => {
      addSectionFile(world, row, section, { file, sensitive, text }, user);
      return showRecord(world, user, row, ADVANCE);
    };
    return c.json({ data: oncePerRequestKey(c, world, add, { name: file.name, size: file.size }) }, 201);
  });

  const collaboratorOf = ({ row, sent, c }: Asked) =>
    current(
      row.collaborators.find(({ id }) => id === Number(c.req.param("person"))),
      "not_found",
      sent.expected_version,
    );
  // Serves twice: as the defaults of a new contact and as the list of names that `contactFrom`
  // lets through.
  const NEW_CONTACT = { name: "", role: "", email: "", phone: "", company: "", notes: "", is_main: false };
  function contactFrom(sent: object, before = NEW_CONTACT) {
    // Later values win, so a change that sends just a phone number keeps the rest of `before`. An
    // id or version among what was sent is dropped.
    const values = Object.entries({ ...before, ...sent }).filter(([name]) => name in NEW_CONTACT);
    const contact = Object.fromEntries(values) as typeof NEW_CONTACT;
    if (!contact.name.trim()) throw refusal("name_required");
    return contact;
  }
  /** One of them is the main contact. */
  function keepTeam(row: AdvanceRow, team: Collaborator[], main: Collaborator | undefined, user: UserRow) {
    // Whoever was just saved as main takes that from everybody else. Otherwise the marks stay as
    // they are.
    const isMain = (each: Collaborator) => (main?.is_main ? each.id === main.id : each.is_main);
    const collaborators = team.map((each) => ({ ...each, is_main: isMain(each) }));
    // With no main contact left, the first becomes it; so taking the mark from a sole main contact
    // who stands first changes nothing. An empty team is left empty.
    if (collaborators[0] && !collaborators.some(({ is_main }) => is_main)) collaborators[0].is_main = true;
    change(world, row, user, { collaborators });
  }
  on("POST", "contacts", ({ row, sent, user }) => {
    // Links find their person by this number. It counts on from the last id given, so that a
    // newcomer doesn't inherit the links of somebody who has left.
    const contact = { ...contactFrom(sent), id: lastIdsOf(row).collaborators + 1, version: 1 };
    keepTeam(row, [...row.collaborators, contact], contact, user);
  });
  on("PATCH", "contacts/:person", (asked) => {
    const { row, sent, user } = asked;
    const before = collaboratorOf(asked);
    const team = withChanged(row.collaborators, before.id, contactFrom(sent, before));
    keepTeam(
      row,
      team,
      team.find(({ id }) => id === before.id),
      user,
    );
  });
  on("DELETE", "contacts/:person", (asked) => {
    const contact = collaboratorOf(asked);
    // Taking somebody off the team doesn't stop their links by itself, so that is done here.
    stopLinksTo(world, asked.row, contact);
    asked.row.former = [...asked.row.former, contact.email];
    const others = asked.row.collaborators.filter((each) => each !== contact);
    // No main contact is named, so `keepTeam` moves the mark to the first of the others if it was
    // the main one who left.
    keepTeam(asked.row, others, undefined, asked.user);
  });
  on("POST", "contacts/:person/request", (asked) => {
    const { row, sent, user, c } = asked;
    const link = askFor(world, row, collaboratorOf(asked), sent as unknown as Request, user);
    // `askFor` gives a bare path. It is completed with the origin of the page that asked, or else
    // with that of the request itself.
    return { url: new URL(link, c.req.header("Origin") ?? c.req.url).href };
  });
  on("POST", "contacts/:person/stop-link", (asked) => {
    stopLinksTo(world, asked.row, collaboratorOf(asked));
    // An empty change: links are kept in a table of their own, so no field of the sheet is
    // different.
    amend(world, ADVANCE, asked.row, {});
  });

  read("allowances", (row) => {
    // A quantity of null counts as unlimited and covers whatever is offered. If 4 guests are
    // offered and 2 given, the offer is still shown; with 4 given it is not.
    const isGiven = (each: { kind: string; quantity: number }) =>
      row.allowances.some(({ kind, quantity }) => kind === each.kind && (quantity ?? Infinity) >= each.quantity);
    return { ...allowancesOf(world, row), offer: offered(world, row).filter((each) => !isGiven(each)) };
  });
  on("PATCH", "allowances/:kind", ({ row, sent, user, c }) => {
    needOpen(row);
    const kind = c.req.param("kind")!;
    const quantity = sent.quantity as number | null;
    if (!/^(guests|rooms|nights|meals|drinks)$/.test(kind)) throw refusal("invalid_kind", 404);
    // Zero is a valid allowance and null stands for no number. A quantity that wasn't sent at all
    // is refused, as undefined is neither.
    if (quantity !== null && !(Number.isInteger(quantity) && quantity >= 0)) throw refusal("invalid_quantity");
    const known = row.allowances.find((item) => item.kind === kind);
    // An allowance that isn't there yet counts as version 0.
    current(known ?? { version: 0 }, "invalid_kind", sent.expected_version);
    change(world, row, user, { allowances: withAllowance(row, kind, quantity, "organiser") });
  });
  on("POST", "allowances/offer", ({ row, sent, user }) => {
    needOpen(row);
    const offer = offered(world, row);
    if (!offer.length) throw refusal("offer_has_no_allowances", 409);
    const versions = (sent.expected_versions ?? {}) as Record<string, number>;
    // Every allowance is checked before any is changed, including kinds that the offer doesn't
    // mention.
    for (const item of row.allowances) current(item, "invalid_kind", versions[item.kind]);
    // Each step gets the result of the one before. With the row's own list each time, only the
    // last kind of the offer would be taken over.
    const allowances = offer.reduce(
      (all, { kind, quantity }) => withAllowance({ ...row, allowances: all }, kind, quantity, "offer"),
      row.allowances,
    );
    change(world, row, user, { allowances });
  });
  on("POST", "asks/:ask/decision", ({ row, sent, user, c }) => {
    needOpen(row);
    const { decision, reason = "" } = sent as { decision?: string; reason?: string };
    const ask = row.requests.find(({ id }) => id === Number(c.req.param("ask")));
    // Comes before the version check, so that whoever decides second learns that a decision was
    // made, and gets the ask with it.
    if (ask && ask.status !== "pending") throw refusal("already_decided", 409, ask);
    const { id, kind, quantity } = current(ask, "request_not_found", sent.expected_version);
    if (decision !== "approve" && decision !== "decline") throw refusal("invalid_decision");
    if (decision === "decline" && !reason.trim()) throw refusal("reason_required");
    const isApproved = decision === "approve";
    // An approved ask adds to what there is: 4 guests and an ask for 2 make 6. Without an
    // allowance of that kind it starts from 0.
    const more = (row.allowances.find((item) => item.kind === kind)?.quantity ?? 0) + quantity;
    // Decision and allowance go into one change, so neither is stored without the other.
    change(world, row, user, {
      requests: withChanged(row.requests, id, {
        status: isApproved ? "approved" : "declined",
        decision_reason: reason.trim() || null,
      }),
      ...(isApproved && { allowances: withAllowance(row, kind, more, "request") }),
    });
  });

  read("party", (row) => ({ people: row.party }));
  // Shows what `peopleIn` makes of a pasted list and stores nothing; the people are sent again to
  // be added.
  on("POST", "party/preview", ({ sent }) => ({ people: peopleIn(String(sent.text ?? "")) }));
  on("POST", "party", ({ row, sent, user }) => addPeople(world, row, sent.people as PersonValues[], user));
  const personOf = ({ row, sent, c }: Asked) =>
    current(
      row.party.find(({ id }) => id === Number(c.req.param("person"))),
      "person_not_found",
      sent.expected_version,
    );
  on("PATCH", "party/:person", (asked) => changePerson(world, asked.row, personOf(asked), asked.sent, asked.user));
  on("DELETE", "party/:person", (asked) => removePerson(world, asked.row, personOf(asked), asked.user));

  read("answers", (row, user) => {
    const earlier = lastTimeOf(world, row);
    const isRead = row.sources.some(({ kind }) => kind === "last_time");
    // Sources come newest first and without their text. The last advance is suggested until it has
    // been added as a source once, even if that reading found nothing.
    return {
      answers: answersFor(row, user),
      sources: row.sources.map(({ text: _, ...source }) => source).toReversed(),
      last_time: earlier && !isRead ? { event_name: world.events.find(earlier.eventId)?.displayName } : null,
    };
  });
  // A list that wasn't sent is empty, so leaving out "replace_ids" means that nothing of the
  // team's own may be replaced.
  const idsIn = (sent: Record<string, unknown>, name: string) => ((sent[name] ?? []) as unknown[]).map(Number);
  on("POST", "answers/accept", ({ row, sent, user }) =>
    acceptAnswers(world, row, idsIn(sent, "ids"), idsIn(sent, "replace_ids"), user),
  );
  on("POST", "answers/reject", ({ row, sent, user }) => rejectAnswers(world, row, idsIn(sent, "ids"), user));
  on("POST", "sources/last-time", ({ row, user }) => readLastTime(world, row, user));
  on("POST", "sources/:source/read-again", ({ row, c }) => readAgain(world, row, Number(c.req.param("source"))));
  app.post(`${path}/:id/sources`, async (c) => {
    const row = rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const file = await fileIn(c);
    const text = (await readableText(file)) ?? null;
    const add = () => addSource(world, row, { kind: "file", filename: file.name, text }, user);
    // The result isn't used: the file is read later by the world's clock, so the answer just
    // confirms what arrived.
    oncePerRequestKey(c, world, add, { name: file.name, size: file.size });
    return c.json({ data: { filename: file.name, added_by: nameOf(user) } }, 201);
  });

  on("POST", "template", ({ row, sent, user }) => {
    // A preview is let through without asking whether the sheet is open.
    if (!sent.preview) needOpen(row);
    return applyTemplate(world, row, sent.template_id, !!sent.preview, user);
  });
  addAdvanceTemplateRoutes(api);
}
