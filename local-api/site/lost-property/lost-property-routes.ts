/*
 * Keeps two lists for each event, things handed in and reports of things lost, and moves them
 * through their states together. A held item and an open report that resemble each other are
 * offered as a match. Confirming it ties the report to the item by `found_item_id`, and returning,
 * disposing of or reopening the item then carries its reports along. Reports come from the team's
 * routes or through a public link, and share one run of references per event.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { storeFile } from "../../kernel/uploads.ts";
import { nameOf } from "../../names.ts";
import { incidents } from "../../people/incidents.ts";
import { headerOfLink, links, makeLink, openLink, type LinkRow } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { fromApiTime } from "../../times.ts";
import { addCollection, amend, enter, noNumber, noText, workspaceTable } from "../../workspace/collection.ts";
import type { WorkspaceRow } from "../../workspace/collection.ts";
import { proposeToTeam } from "../../workspace/proposals.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { UserRow } from "../../world.ts";
import { reasonsToMatch } from "./matches.ts";
import { seedFoundItems, seedLostReports } from "./seed-lost-property.ts";

/**
 * What the team fills in for a found item. The collection takes only these as its fields; the
 * routes below set the rest.
 */
const foundFields = {
  description: "",
  category: noText,
  found_where: noText,
  found_at: noText,
  kept_at: noText,
  incident_id: noNumber,
};
/**
 * How an item begins. Creating spreads all of this and reopening all but the reference and photo,
 * so a field added here is reset by a reopening too.
 */
const foundState = {
  reference: "",
  /** "held", "returned" or "disposed". */
  status: "held",
  photo_url: noText,
  /** Whoever got it back. */
  claimant_name: noText,
  claimant_contact: noText,
  id_check_note: noText,
  disposal_method: noText,
  disposal_note: noText,
  closed_at: noText,
  closed_by_name: noText,
};
export const foundItemFields = { ...foundFields, ...foundState };
export const foundItems = workspaceTable(foundItemFields, seedFoundItems);
type FoundRow = WorkspaceRow & typeof foundItemFields;

/**
 * The public route takes its accepted names from these keys, leaving out `incident_id`, so a field
 * added here is open to the public as well.
 */
const lostFields = {
  description: "",
  category: noText,
  lost_where: noText,
  lost_when: noText,
  contact_name: noText,
  contact_email: noText,
  contact_phone: noText,
  incident_id: noNumber,
};
/**
 * `found_item_id` is set by a match and stays when the item's return closes the report, which is
 * how reopening the item finds the report again.
 */
export const lostReportFields = {
  ...lostFields,
  reference: "",
  /** "open", "matched" or "closed". */
  status: "open",
  /** "team" or "public". */
  source: "team",
  found_item_id: noNumber,
  close_reason: noText,
};
export const lostReports = workspaceTable(lostReportFields, seedLostReports);
type ReportRow = WorkspaceRow & typeof lostReportFields;

/** By event. */
const settings = table<{ id: string; disposal_days: number; version: number }>();
/** Pairs that somebody has looked at, "3/5", with the versions that they saw. */
const dismissed = table<{ id: string; versions: string }>();

/**
 * 422 is for what was sent, 409 for a row whose present state doesn't allow the step.
 */
const refuse = (code: string, status: 409 | 422 = 422) => new Refusal(status, "This can't be done", { code });
/**
 * Anything but a string becomes null, and so does a blank one: " Bin " gives "Bin", 7 gives null.
 */
const textOrNull = (sent: unknown) => (typeof sent === "string" && sent.trim()) || null;

// A matched report isn't counted, because the held item that it waits for already is.
addTile("lost_property", (world, eventId) => {
  const held = foundItems(world).all((item) => item.eventId === eventId && item.status === "held").length;
  const open = lostReports(world).all((report) => report.eventId === eventId && report.status === "open").length;
  return { count: held + open };
});

export function addLostPropertyRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/event/:eventId/lost-property";
  // The number is the count of rows, so the row being named has to be among them: three rows give
  // "L-003". Removing rows would make numbers come round again, and neither collection offers a
  // removal.
  const nextReference = (letter: string, rows: WorkspaceRow[]) => `${letter}-${String(rows.length).padStart(3, "0")}`;
  const ofEvent = (eventId: string) => (row: WorkspaceRow) => row.eventId === eventId;

  // Empty values pass, since whether a contact is needed is up to the caller. A phone number
  // starts with a plus or a digit and has six characters or more: "+44 77" passes, "12345"
  // doesn't.
  function checkContact({ contact_email, contact_phone }: typeof lostFields): void {
    if (contact_email && !/^\S+@\S+\.\S+$/.test(contact_email)) throw refuse("invalid_email");
    if (contact_phone && !/^[+\d][\d\s()-]{5,}$/.test(contact_phone)) throw refuse("invalid_phone");
  }
  // An incident of another event is refused with the same code as one that doesn't exist. Null and
  // 0 both mean no incident.
  function checkIncident({ incident_id, eventId }: { incident_id: number | null; eventId: string }): void {
    if (incident_id && incidents(world).find(incident_id)?.eventId !== eventId) throw refuse("unknown_incident");
  }

  const found = addCollection<FoundRow>(api, {
    path: "lost-property/found",
    kind: "found_item",
    table: foundItems,
    fields: foundFields,
    only: ["list", "create", "change"],
    reasons: { description: "description_required", found_at: "invalid_found_at" },
    onCreate: ({ eventId }) => ({
      ...foundState,
      reference: nextReference("F", foundItems(world).all(ofEvent(eventId))),
    }),
    // An unknown incident throws at once; the other two are answered field by field, where false
    // means that the field is fine.
    check(item) {
      checkIncident(item);
      const { description, found_at } = item;
      return {
        description: !description.trim() && "Required",
        found_at: !fromApiTime(found_at ?? "") && "Must be a time",
      };
    },
  });

  const closedBy = (user: UserRow) => ({
    closed_at: world.now().toISOString(),
    closed_by_name: nameOf(user),
  });
  // A returned or disposed item has to be reopened before it can be closed in another way.
  const mustBeHeld = ({ status }: FoundRow) => {
    if (status !== "held") throw refuse("not_held", 409);
  };
  // Row ids are strings but `found_item_id` is a number, hence the conversion. "matched" finds the
  // reports that wait for a held item, "closed" those that its return has settled.
  const reportsOf = (item: FoundRow, wanted: string) =>
    lostReports(world).all(({ status, found_item_id }) => status === wanted && found_item_id === Number(item.id));
  // Amends the item's reports itself but only returns the item's own changes, which the caller has
  // to apply. Both refusals come before the first amendment, so a refused disposal leaves the
  // reports as they were.
  function dispose(item: FoundRow, user: UserRow, sent: Record<string, unknown>): Partial<FoundRow> {
    mustBeHeld(item);
    const disposal_method = textOrNull(sent.method);
    if (!disposal_method) throw refuse("disposal_method_required");
    // Its owner is still looking.
    for (const report of reportsOf(item, "matched"))
      amend<ReportRow>(world, "lost_report", report, { status: "open", found_item_id: null }, user);
    return { status: "disposed", disposal_method, disposal_note: textOrNull(sent.note), ...closedBy(user) };
  }

  // The claimant is checked before any report is closed, so a missing name changes nothing. The
  // reports keep their `found_item_id` for a later reopening.
  found.addAction("return", (item, { user, sent }) => {
    mustBeHeld(item);
    const claimant_name = textOrNull(sent.claimant_name);
    if (!claimant_name) throw refuse("claimant_required");
    for (const report of reportsOf(item, "matched"))
      amend<ReportRow>(world, "lost_report", report, { status: "closed" }, user);
    const claimant_contact = textOrNull(sent.claimant_contact);
    const id_check_note = textOrNull(sent.id_check_note);
    return { status: "returned", claimant_name, claimant_contact, id_check_note, ...closedBy(user) };
  });
  found.addAction("dispose", (item, { user, sent }) => dispose(item, user, sent));
  // After a return this finds the reports that it closed. After a disposal it finds none, since
  // `dispose` has untied them.
  found.addAction("reopen", (item, { user }) => {
    if (item.status === "held") throw refuse("already_held", 409);
    // Whoever was thought to have it back still waits for it.
    for (const report of reportsOf(item, "closed"))
      amend<ReportRow>(world, "lost_report", report, { status: "matched" }, user);
    // The status goes back to "held" and all that closing filled in to null. The reference and
    // photo are taken out, so that the item keeps them.
    const { reference: _reference, photo_url: _photo, ...fresh } = foundState;
    return fresh;
  });
  app.post(`${base}/dispose-many`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes(c);
    const ids = (sent.ids as number[] | undefined) ?? [];
    if (!ids.length) throw refuse("nothing_selected");
    function disposeAll() {
      // Ids of another event, or of nothing, are passed over without an error; `disposed` tells
      // how many were really done.
      const chosen = foundItems(world).all((item) => item.eventId === id && ids.includes(Number(item.id)));
      // All are checked before the first is disposed of, so a single closed item refuses the whole
      // batch with nothing changed.
      chosen.forEach(mustBeHeld);
      for (const item of chosen) amend<FoundRow>(world, "found_item", item, dispose(item, user, sent), user);
      return { disposed: chosen.length };
    }
    return c.json({ data: oncePerRequestKey(c, world, disposeAll, sent) });
  });

  app.post(`${base}/found/:id/photo`, async (c) => {
    const item = await found.rowFor(c, "event.edit");
    const { file } = await c.req.parseBody();
    // A form without a file gives undefined or a string here, and both are refused.
    if (!(file instanceof File)) throw refuse("photo_missing");
    if (file.size >= 10_000_000) throw refuse("photo_too_large");
    if (!/\.(jpe?g|png|webp)$/i.test(file.name)) throw refuse("photo_type");
    // Resolving against the request's own address turns a stored path into a full URL.
    const photo_url = new URL(storeFile(world, file), c.req.url).href;
    amend<FoundRow>(world, "found_item", item, { photo_url }, userFor(c, "signedIn"));
    return c.json({ data: { id: Number(item.id), photo_url } });
  });

  const lost = addCollection<ReportRow>(api, {
    path: "lost-property/lost",
    kind: "lost_report",
    table: lostReports,
    fields: lostFields,
    only: ["list", "create", "change"],
    reasons: { description: "description_required" },
    onCreate: ({ eventId }) => ({
      status: "open",
      source: "team",
      found_item_id: null,
      close_reason: null,
      reference: nextReference("L", lostReports(world).all(ofEvent(eventId))),
    }),
    // Unlike a public report, one from the team may come without any contact.
    check(report) {
      checkContact(report);
      checkIncident(report);
      return { description: !report.description.trim() && "Required" };
    },
  });
  // A matched report can't be closed by hand: it closes when its item is returned, or has to be
  // reopened first.
  lost.addAction("close", ({ status }, { sent }) => {
    if (status !== "open") throw refuse("not_open", 409);
    return { status: "closed", close_reason: textOrNull(sent.reason) };
  });
  // Cuts the tie to the item as well, so the item can be matched with another report, and
  // reopening the item later won't take this one back.
  lost.addAction("reopen", ({ status }) => {
    if (status === "open") throw refuse("already_open", 409);
    return { status: "open", close_reason: null, found_item_id: null };
  });

  /** It waits for the owner that somebody has found for it. */
  const isMatched = (item: FoundRow) => reportsOf(item, "matched").length > 0;
  const pairOf = (item: FoundRow, report: ReportRow) => `${item.id}/${report.id}`;
  const versionsOf = (item: FoundRow, report: ReportRow) => `${item.version}/${report.version}`;
  // A dismissal holds only for the versions that were seen: one made at "1/2" no longer counts
  // when the pair stands at "1/3", and the match is offered again.
  const isDismissed = (item: FoundRow, report: ReportRow) =>
    dismissed(world).find(pairOf(item, report))?.versions === versionsOf(item, report);
  app.get(`${base}/matches`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    // An item with a matched report is still held, but mustn't be offered to a second owner.
    const held = foundItems(world).all((item) => item.eventId === id && item.status === "held" && !isMatched(item));
    const open = lostReports(world).all((report) => report.eventId === id && report.status === "open");
    const data = held.flatMap((item) =>
      open.flatMap((report) => {
        // False for a dismissed pair and undefined for an unlikely one both end in an empty list,
        // which `flatMap` drops.
        const reasons = !isDismissed(item, report) && reasonsToMatch(item, report);
        const shown = <Row extends WorkspaceRow>({ eventId: _, ...row }: Row) => ({ ...row, id: Number(row.id) });
        return reasons ? { id: pairOf(item, report), found: shown(item), report: shown(report), reasons } : [];
      }),
    );
    return c.json({ data });
  });

  /** Both sides of a match, if they are still to be decided on. */
  async function matchIn(c: Context) {
    const { id: eventId } = eventFor(c, "event.edit");
    const sent = await readAttributes(c);
    const item = foundItems(world).find(Number(sent.found_id));
    const report = lostReports(world).find(Number(sent.report_id));
    // A row that doesn't exist gives undefined and so fails the same comparison as one of another
    // event.
    if (item?.eventId !== eventId || report?.eventId !== eventId) throw refuse("unknown_match");
    return { item, report, sent, user: userFor(c, "signedIn") };
  }
  app.post(`${base}/matches/confirm`, async (c) => {
    const { item, report, sent, user } = await matchIn(c);
    function confirm() {
      // The states are checked here and not in `matchIn`, because dismissing uses that too and
      // doesn't depend on them.
      if (item.status !== "held" || report.status !== "open" || isMatched(item)) throw refuse("match_not_open", 409);
      amend<ReportRow>(world, "lost_report", report, { status: "matched", found_item_id: Number(item.id) }, user);
      amend<FoundRow>(world, "found_item", item, {}, user);
      const { contact_email: email, contact_name } = report;
      const body_text = `Hello ${contact_name ?? ""},\n\nwe think that we have found what you lost. Your reference is ${report.reference}. Bring it and photo ID when you collect your item.`;
      // Without an email no message is proposed and `email_drafted` is false, but the match
      // stands.
      const draft =
        email &&
        proposeToTeam(world, item.eventId, {
          kind: "lost_property_found",
          title: `Tell ${contact_name ?? email} that their item was handed in`,
          summary: report.description,
          section: "lost_property",
          // Reads the two rows again whenever it is called, which relies on `amend` writing to
          // these same objects: the report was still "open" when it was fetched.
          stillHolds: () => item.status === "held" && report.status === "matched",
          action: "send_email",
          payload: { to: [email], subject: "Your lost item", body_text },
        });
      return { email_drafted: !!draft };
    }
    return c.json({ data: oncePerRequestKey(c, world, confirm, sent) });
  });
  app.post(`${base}/matches/dismiss`, async (c) => {
    const { item, report } = await matchIn(c);
    dismissed(world).add({ id: pairOf(item, report), versions: versionsOf(item, report) });
    return c.json({ data: {} });
  });

  // The first link counts, so an event should have no more than one; the settings route reuses it.
  const linkOf = (eventId: string): LinkRow | undefined =>
    links(world).all((link) => link.kind === "lost-property" && link.eventId === eventId)[0];
  // Even a mere look creates the row, so there is always a version for the first change to name.
  const settingsOf = (id: string) =>
    settings(world).find(id) ?? settings(world).add({ id, disposal_days: 90, version: 1 });
  function shownSettings(eventId: string) {
    const { disposal_days, version } = settingsOf(eventId);
    const link = linkOf(eventId);
    return {
      disposal_days,
      version,
      public_key: link?.token ?? null,
      public_reports_enabled: !!link && !link.stoppedAt,
    };
  }
  // Shared by the two links made at the start and by the settings route, when an event has no link
  // yet.
  const demo = { kind: "lost-property", subjectId: "", person: "Everybody" } as const;
  makeLink(world, { ...demo, eventId: "101", token: "winter-lights" });
  makeLink(world, { ...demo, eventId: "108", token: "closed", stoppedAt: world.startedAt });

  app.get(`${base}/settings`, (c) => c.json({ data: shownSettings(eventFor(c, "event.workspace").id) }));
  app.patch(`${base}/settings`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const { disposal_days, public_reports_enabled: isOpen, expected_version } = await readAttributes(c);
    const held = settingsOf(id);
    // The comparison is strict, so a missing version or "1" as text is a conflict too. The answer
    // carries the present settings to start again from.
    if (expected_version !== held.version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: shownSettings(id) });
    if (disposal_days !== undefined) {
      // "30" is taken as 30, while 0, 366 and 2.5 are refused. This comes before any change, so a
      // refusal leaves the link and the version alone.
      const days = Number(disposal_days);
      if (!(Number.isInteger(days) && days >= 1 && days <= 365)) throw refuse("invalid_disposal_days");
      held.disposal_days = days;
    }
    if (isOpen !== undefined) {
      // Turning reports off for an event without a link still makes one, stopped at once. Turning
      // them on again keeps the same token.
      const link = linkOf(id) ?? makeLink(world, { ...demo, eventId: id });
      link.stoppedAt = isOpen ? null : world.now();
    }
    held.version += 1;
    return c.json({ data: shownSettings(id) });
  });

  app.get("/api/links/lost-property/:token", (c) =>
    c.json({ data: headerOfLink(world, openLink(c, "lost-property")) }),
  );
  app.post("/api/links/lost-property/:token/reports", async (c) => {
    const { eventId } = openLink(c, "lost-property");
    const sent = await readAttributes<Partial<typeof lostFields>>(c);
    // Only the remaining names are read from what was sent, so the public can't set an incident, a
    // status or a reference.
    const { incident_id: _incident, ...own } = lostFields;
    const given = Object.fromEntries(
      Object.keys(own).map((name) => [name, textOrNull(sent[name as keyof typeof own])]),
    );
    const report = { ...lostReportFields, ...given, source: "public", eventId };
    if (!report.description) throw refuse("description_required");
    if (!report.contact_email && !report.contact_phone) throw refuse("contact_required");
    checkContact(report);
    const keep = () => {
      // The new report isn't in the table yet, so an empty row is added to the count: after L-001
      // and L-002 this gives L-003.
      const reference = nextReference("L", [...lostReports(world).all(ofEvent(eventId)), {} as WorkspaceRow]);
      return { reference: enter(world, "lost_report", lostReports, { ...report, reference }).reference };
    };
    return c.json({ data: oncePerRequestKey(c, world, keep, sent) }, 201);
  });
}
