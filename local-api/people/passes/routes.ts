/*
 * Runs the passes of an event: their zones, types and groups, who gets one, and how they are
 * approved, issued, ended, resent and printed as badges. The listeners at the top keep passes in
 * step with the lists their holders come from, so a change to a crew member, volunteer, travel
 * party or trader can move, hand on or revoke a pass without a request to these routes. Edits
 * through the routes meet in onWritten, which decides whether a pass needs a new review or goes to
 * somebody else. The pass row is the shared state, and its status and approval have to change
 * together.
 */
import { fileIn, keepFile } from "../../artists/document-files.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { ADVANCE, type AdvanceRow } from "../../artists/advances.ts";
import { movesWithEvent } from "../../artists/programme.ts";
import { holderOf as refOf, mealsPerDay, typeOf } from "../../desks/pass-card.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { gateMovements } from "../../site/gate-movements.ts";
import type { TraderRow } from "../../site/traders.ts";
import { fromApiTime, toIso } from "../../times.ts";
import { showRecord, whenChanged } from "../../workspace/changes.ts";
import { addCollection, amend, type WorkspaceRow } from "../../workspace/collection.ts";
import { alsoWrite } from "../../workspace/exports.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { UserRow, World } from "../../world.ts";
import { keepFoodNeeds } from "../food-needs.ts";
import { freshPass, namedIn, passes, passFields, passGroupFields, passGroups, passTypeFields } from "../passes.ts";
import { passTypes, zoneFields, zones, type PassRow } from "../passes.ts";
import type { PersonRef } from "../person-ref.ts";
import { whenLeaving } from "../person.ts";
import { enterPass, hearApprovers, retellReview, review, stopReview } from "./approving.ts";
import { historyOf } from "./history.ts";
import { emailOf, handOn, holderOf, isGivenAway, issue, sendPass } from "./issuing.ts";
import { hasAnotherPass, isHeld, isTypedInFor, nameAtSource, otherRecordOf } from "./sources.ts";
import { peopleWithoutPass, type Listed } from "./sources.ts";

// A pass without days of its own keeps null and so goes on following its type, whose days are
// moved by the next rule.
movesWithEvent("pass", passes, ({ valid_dates }, moved) => ({
  valid_dates: valid_dates && valid_dates.map((day) => moved(day)),
}));
movesWithEvent("pass_type", passTypes, ({ access }, moved) => ({
  access: { ...access, valid_dates: access.valid_dates.map((day) => moved(day)) },
}));

const needsName = ({ name }: { name: string }) => ({ name: !name.trim() && "Required" });

/** When the holder first came through the staff gate, or collected the pass. */
const arrivalOf = (world: World, { id, handed_over_at }: PassRow): string | null =>
  gateMovements(world).all(
    ({ passId, direction, result }) => passId === id && direction === "in" && result !== "refused",
  )[0]?.at ?? handed_over_at;

function isLate(world: World, { group_id, created_at }: PassRow): boolean {
  const cutoff = passGroups(world).find(group_id ?? "")?.cutoff_at;
  // Without a group or a cutoff no pass is late, and one made at the very moment of the cutoff
  // isn't either.
  return !!cutoff && Date.parse(created_at) > fromApiTime(cutoff);
}

/** Why a pass can't be issued now. */
function whyHeldBack(world: World, pass: PassRow, mayPassQuota: boolean): string | undefined {
  // The first reason that fits is the one reported, so the order matters: a declined pass whose
  // approval or type is missing, too, is only said to have "ended".
  if (pass.status === "issued") return "already_issued";
  if (pass.status !== "waiting") return "ended";
  if (pass.approval?.status === "pending") return "awaiting_approval";
  if (!typeOf(world, pass)) return "no_type";
  const group = passGroups(world).find(pass.group_id ?? "");
  const issued = group && namedIn(world, group.id).filter(({ status }) => status === "issued").length;
  // The pass itself is still waiting here, so it isn't in the count. With a quota of 10, nine
  // issued passes leave room for this one and ten don't. A quota of 0 holds back everybody unless
  // going over is allowed, and null sets no limit.
  if (!mayPassQuota && group?.quota != null && issued! >= group.quota) return "over_quota";
  return undefined;
}

/** Nobody is let in who isn't part of the event any more. */
function revoke(world: World, pass: PassRow, user?: UserRow): void {
  // A pass that was declined or revoked before keeps its status and its reason. For the others,
  // the review is stopped while the approval is still on the row, and only then is it cleared.
  if (!isHeld(pass)) return;
  stopReview(world, pass);
  amend<PassRow>(world, "pass", pass, { status: "revoked", approval: null }, user);
}

/** Once a record has ended, its pass goes to the other list in which the same person still stands. */
function release(world: World, pass: PassRow, person: Listed, user?: UserRow): void {
  // The ended record must be out of the lists by now, or this search would find it again. Without
  // an email address nobody is looked for, since a name alone doesn't show that two records are
  // one person.
  const other = person.email && otherRecordOf(world, person);
  if (!other || !isHeld(pass) || hasAnotherPass(world, pass, person)) return revoke(world, pass, user);
  // Read before the change, because the food needs have to be taken from the old reference to the
  // new one.
  const before = refOf(pass);
  // The three links are emptied first and then filled from the other record. A crew member's
  // record sets person_kind and person_id, a travel party's sets party_person, and a trader's sets
  // none of them, so the pass then stands as if it were typed in.
  amend<PassRow>(world, "pass", pass, { person_kind: null, person_id: null, party_person: null, ...other.pass }, user);
  keepFoodNeeds(world, before, refOf(pass), user);
}

const passesOf = (world: World, { person_kind, person_id }: PersonRef) =>
  passes(world).all((each) => each.person_kind === person_kind && each.person_id === person_id);

whenLeaving((world, person, user) => {
  for (const pass of passesOf(world, person)) release(world, pass, person, user);
  const isStaff = person.person_kind === "crew" || person.person_kind === "volunteer";
  // Passes without a link are matched by name and address alone, so they are touched only if a
  // crew member or volunteer really worked here and stands in no other list. Somebody who merely
  // applied must not cost a namesake's pass its validity.
  if (!isStaff || !person.wasAtWork || otherRecordOf(world, person)) return;
  // Passes in a group that belongs to an organisation stay as they are, even where name and
  // address match.
  const isOutsideTeams = ({ group_id }: PassRow) => !!passGroups(world).find(group_id ?? "")?.organisation_id;
  for (const pass of passes(world).all(isTypedInFor(person))) if (!isOutsideTeams(pass)) revoke(world, pass, user);
});

/** The pass still has the name of whoever it was made for. */
const isSomebodyElses = (world: World, pass: PassRow) => nameAtSource(world, pass) !== pass.person_name;

for (const person_kind of ["crew", "volunteer"] as const)
  whenChanged<WorkspaceRow & { email: string | null }>(person_kind, (world, { before, after }, user) => {
    // Only a changed address matters here. New rows have no pass to hand on, and deleted ones are
    // dealt with by whenLeaving.
    if (!before || !after || before.email === after.email) return;
    // The new address may be the same person's or a successor's. The flag for handOn tells them
    // apart: it is true if the name in the record by now differs from the one on the pass.
    for (const pass of passesOf(world, { person_kind, person_id: Number(after.id) }))
      handOn(world, pass, isSomebodyElses(world, pass), user);
  });

/** An act's travel party changes until the last day. Of an act that is taken off, the team cancels the passes itself. */
whenChanged<AdvanceRow>(ADVANCE, (world, { before, after }, user) => {
  // Compares the arrays themselves, not their contents. A new array with the same people gets past
  // this line, but then the loop finds nothing to do.
  if (!before || !after || before.party === after.party) return;
  for (const was of before.party) {
    const is = after.party.find(({ id }) => id === was.id);
    // The key is built as in the lists of sources.ts: person 3 in the party of advance 5 is "5/3".
    // Somebody new in the party has no pass yet, so going through the former party is enough.
    for (const pass of passes(world).all(({ party_person }) => party_person === `${after.id}/${was.id}`))
      if (!is) release(world, pass, { ...was, eventId: after.eventId }, user);
      else if (is.email !== was.email && (pass.email ?? "") === (was.email ?? "")) {
        // Reached only if the pass still had the person's former address, with null and an empty
        // one counting as the same. An address that was typed into the pass itself is kept. The
        // new one is written first, so that handOn gets the pass with it.
        amend<PassRow>(world, "pass", pass, { email: is.email || null }, user);
        handOn(world, pass, isSomebodyElses(world, pass), user);
      }
  }
});

whenChanged<TraderRow>("sales_vendor", (world, { before, after }, user) => {
  // A trader's pass has no link to the trader, so it is found by event, contact name and former
  // address. If the contact name changes as well, it is another person and their passes are left
  // alone.
  if (!before || !after || before.email === after.email || before.contact_name !== after.contact_name) return;
  const { eventId, contact_name, email } = before;
  const isTheirs = (pass: PassRow) =>
    pass.eventId === eventId && pass.person_name === contact_name && pass.email === email;
  for (const pass of passes(world).all(isTheirs)) {
    amend<PassRow>(world, "pass", pass, { email: after.email }, user);
    // The name is unchanged, so this is the same holder with a new address.
    handOn(world, pass, false, user);
  }
});

function accessOf(world: World, pass: PassRow) {
  const type = typeOf(world, pass);
  // The pass's own list goes before that of its type, even when it is empty: with [] on the pass
  // and two zones on the type, no zone opens. Only null falls back to the type. Ids of zones that
  // no longer exist are dropped in the next step.
  const zoneIds = pass.zone_ids ?? type?.access.zone_ids ?? [];
  const opens = zoneIds.flatMap((id) => zones(world).find(id) ?? []);
  return { type, opens, days: pass.valid_dates ?? type?.access.valid_dates ?? [] };
}

export function addPassRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/passes";
  hearApprovers();

  addCollection(api, { path: "zones", kind: "zone", table: zones, fields: zoneFields, check: needsName });
  addCollection(api, {
    path: "pass-types",
    kind: "pass_type",
    table: passTypes,
    fields: passTypeFields,
    check: needsName,
    // The codes of its passes go on working, on no other days and at no other hours.
    onRemove({ id, access }, { user }) {
      const { valid_dates: days, valid_from_time, valid_until_time } = access;
      for (const pass of passes(world).all((each) => each.status === "issued" && typeOf(world, each)?.id === id)) {
        // Days set on the pass itself win over those of the type. A type without days is written
        // as null, which is how a pass says that it names none. The hours are taken from the type
        // in any case.
        const valid_dates = pass.valid_dates ?? (days.length ? days : null);
        amend<PassRow>(world, "pass", pass, { valid_dates, valid_from_time, valid_until_time }, user);
      }
    },
  });
  addCollection(api, {
    path: "pass-groups",
    kind: "pass_group",
    table: passGroups,
    fields: passGroupFields,
    also: (_, { id }) => ({ named: namedIn(world, id).length }),
    check: needsName,
  });

  // Unknown ids and passes of other events are left out silently, so a request can only reach
  // passes of the event in its path. The order of the ids is kept, and so are duplicates.
  const passesIn = (eventId: string, ids: (string | number)[]) =>
    ids.flatMap((id) => passes(world).find(id) ?? []).filter((pass) => pass.eventId === eventId);

  // A door that works through the file lets nobody in whose pass was revoked.
  alsoWrite("passes", (_, id) => {
    const pass = passes(world).find(id)!;
    const { type, opens, days } = accessOf(world, pass);
    return {
      Status: pass.status === "waiting" ? "not issued" : pass.status,
      "Pass type": type?.name,
      Group: passGroups(world).find(pass.group_id ?? "")?.name,
      Zones: opens.map(({ name }) => name).join(", "),
      Days: days.join(", "),
    };
  });

  app.get(`${path}/badges`, (c) => {
    const event = eventFor(c, "event.edit");
    // With ids=7,12 the badges come in that order. The code stays null unless the pass is issued,
    // and the photo unless the type prints one.
    const shown = passesIn(event.id, (c.req.query("ids") ?? "").split(",")).map((pass) => {
      const { type, opens, days } = accessOf(world, pass);
      return {
        id: Number(pass.id),
        person_name: pass.person_name,
        photo_url: type?.access.prints_photo ? pass.photo_url : null,
        role: pass.role ?? holderOf(world, pass)?.role ?? null,
        organisation: pass.organisation,
        pass_type_name: type?.name ?? null,
        zones: opens.map(({ id, name, colour }) => ({ id, name, colour })),
        valid_dates: days,
        meals: mealsPerDay(world, pass),
        parking: pass.parking || !!type?.access.includes_parking,
        vehicle_plate: pass.vehicle_plate,
        qr_code: pass.status === "issued" ? pass.qr_code : null,
      };
    });
    return c.json({ data: shown });
  });

  app.get(`${path}/people`, (c) => {
    const event = eventFor(c, "event.edit");
    // The values for a new pass stay on the server. The client sends back only the key, from which
    // they are looked up again.
    return c.json({ data: peopleWithoutPass(world, event.id).map(({ pass: _, ...person }) => person) });
  });

  /** Passes for people who stand in another list of the event. */
  app.post(`${path}/people`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ keys: string[]; credential_id: number | null; group_id: number | null }>(c);
    function add() {
      // The list is made anew, so the key of somebody who has got a pass in the meantime is passed
      // over without an error.
      const chosen = peopleWithoutPass(world, event.id).filter(({ key }) => sent.keys.includes(key));
      return chosen.map(({ name, role, pass }) => {
        const { credential_id = null, group_id = null } = sent;
        // The order of the spread counts: for a trader, the list shows the business as the role,
        // but the pass values put null in its place and keep the business as the organisation.
        const values = { eventId: event.id, person_name: name, role, ...pass, credential_id, group_id };
        const row = enterPass(world, values, user);
        return showRecord(world, user, row, "pass");
      });
    }
    return c.json({ data: oncePerRequestKey(c, world, add, sent) }, 201);
  });

  app.post(`${path}/issue`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ pass_ids: number[]; allow_over_quota?: boolean }>(c);
    function issueAll() {
      const skipped: { id: number; reason: string }[] = [];
      const chosen = passesIn(event.id, sent.pass_ids);
      for (const pass of chosen) {
        // Asked anew for each pass just before it is issued, since the ones before it may have
        // filled the group's quota.
        const reason = whyHeldBack(world, pass, !!sent.allow_over_quota);
        if (reason) skipped.push({ id: Number(pass.id), reason });
        else issue(world, pass, user);
      }
      return { issued: chosen.length - skipped.length, skipped };
    }
    return c.json({ data: oncePerRequestKey(c, world, issueAll, sent) });
  });

  const { addAction, rowFor } = addCollection(api, {
    path: "passes",
    kind: "pass",
    table: passes,
    fields: passFields,
    readers: "event.edit",
    refersTo: { pass_group: ["group_id"] },
    also(_, row) {
      // The source name is passed on only where it differs from the pass, which is when take-name
      // has something to take over.
      const name = nameAtSource(world, row);
      const holder = holderOf(world, row) ?? row;
      const { email, phone } = holder;
      return {
        role: row.role ?? holder.role ?? null,
        email,
        phone,
        name_on_source: name && name !== row.person_name ? name : null,
        late: isLate(world, row),
        arrived_at: arrivalOf(world, row),
      };
    },
    check: ({ person_name }) => ({ person_name: !person_name.trim() && "Required" }),
    onCreate: (row) => ({ ...freshPass, ...review(world, row) }),
    onWritten({ before, after }, { sent }) {
      // A pass that is gone needs nothing but an end to its review. For a new one isOther is false
      // throughout, because onCreate has already put it up for review.
      if (!after) return before && stopReview(world, before);
      const isOther = (name: "person_name" | "email" | "group_id" | "credential_id") =>
        !!before && after[name] !== before[name];
      // A name that is taken over from the person's record is their own.
      const isHandedOn = !!before && "person_name" in sent && isGivenAway(before, after);
      // While a pass waits, any change of its name asks for approval again, even a corrected
      // letter. Once it is issued, only a name that was sent and gives the pass to somebody else
      // does.
      const isForAnother = after.status === "issued" ? isHandedOn : isOther("person_name");
      const isAnother = isForAnother || isOther("group_id") || isOther("credential_id");
      // Whoever has agreed has agreed to this person in this group, with this type.
      if (isAnother && /^(waiting|issued)$/.test(after.status)) Object.assign(after, review(world, after));
      else retellReview(world, after);
      if (isHandedOn || isOther("email")) handOn(world, after, isHandedOn);
    },
  });

  addTile("passes", (_, eventId) => {
    const ofEvent = passes(world).all((pass) => pass.eventId === eventId);
    // Counts what the team can act on, passes that are approved but still waiting, whereas the
    // tile's total includes revoked and declined ones.
    const toIssue = ofEvent.filter(({ status, approval }) => status === "waiting" && approval?.status === "approved");
    return { count: ofEvent.length, needsAttention: toIssue.length };
  });

  const end =
    (status: "revoked" | "declined") =>
    (pass: PassRow, { sent }: { sent: Record<string, unknown> }) => {
      // Refuses only the status the pass already has, so a declined pass can still be revoked and
      // the other way round.
      if (pass.status === status) throw new Refusal(409, `This pass is ${status} already`, { code: "already_ended" });
      stopReview(world, pass);
      return { status, approval: null, reason: (sent.reason as string | null) ?? null };
    };
  addAction("revoke", end("revoked"));
  addAction("decline", end("declined"));
  // Ending the pass cleared its approval, so it has to go through review again.
  addAction("restore", (pass) => ({ status: "waiting", reason: null, ...review(world, pass) }));
  addAction("take-name", (pass) => ({ person_name: nameAtSource(world, pass) ?? pass.person_name }));

  app.get(`${path}/:id/history`, async (c) => c.json({ data: historyOf(world, await rowFor(c)) }));

  app.post(`${path}/:id/resend`, async (c) => {
    const pass = await rowFor(c);
    const user = userFor(c, "signedIn");
    const to = emailOf(world, pass);
    if (!to) throw new Refusal(422, "This person has no email address", { code: "no_email" });
    if (pass.status !== "issued") throw new Refusal(422, "This pass isn't issued", { code: "not_issued" });
    // Stays true unless the callback runs. A repeated request for which oncePerRequestKey skips it
    // is thus told that the mail had gone out before.
    let already_sent = true;
    const sent_to = oncePerRequestKey(c, world, () => {
      already_sent = false;
      sendPass(world, pass, to);
      amend(world, "pass", pass, { sent_at: toIso(world.now()) }, user);
      return to;
    });
    return c.json({ data: { already_sent, sent_to } });
  });

  app.on(["POST", "DELETE"], `${path}/:id/photo`, async (c) => {
    const pass = await rowFor(c);
    const user = userFor(c, "signedIn");
    // A DELETE reads no file and sets the photo to null.
    const photo_url = c.req.method === "POST" ? new URL(keepFile(world, await fileIn(c)), c.req.url).href : null;
    amend(world, "pass", pass, { photo_url }, user);
    return c.json({ data: showRecord(world, user, pass, "pass") });
  });
}
