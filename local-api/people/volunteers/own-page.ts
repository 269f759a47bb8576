/*
 * Gives volunteers a page behind a personal link, where they see their shifts, pick open ones,
 * confirm places, ask for changes, confirm the induction and send documents. Each request is first
 * turned into a link and a volunteer row by opened, and the handlers work from that row. A write
 * does its deed and then builds the page from the world, so the answer shows the result. The page
 * and the pick handler share placesLeft and reasonAgainst, so what is offered and what is accepted
 * follow the same rules.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { fileIn, keepFile } from "../../artists/document-files.ts";
import { inductions } from "../../artists/requests/inductions.ts";
import { staffDocumentFields, staffDocuments } from "../../artists/requests/staff-documents.ts";
import { workDayOf } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { headerOfLink, makeDemoLinks, openLink, type LinkRow } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { toIso } from "../../times.ts";
import { amend, enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { cuesOn } from "../cues.ts";
import { isOfTeam } from "../hours/team-lead.ts";
import { confirmInduction, inductionDoneAt } from "../inductions-done.ts";
import { nameRef } from "../person-ref.ts";
import { clashesOf } from "../rota/candidates.ts";
import { missingFor } from "../rota/documents.ts";
import { allPlacesOf, changePlace, clockOf, putOnShift, type PlaceRow } from "../rota/staffing.ts";
import { isHeld, placesOf } from "../shift-places.ts";
import { isOff, shifts, shownToWorkers, staffingOf, type ShiftRow } from "../shifts.ts";
import { departmentsOf, membersOf } from "../show-day/day-sheet.ts";
import { refOf, volunteerFor, type VolunteerRow } from "./programme.ts";
import { isUnder18, shiftRequests } from "./records.ts";

/**
 * Cues of these kinds are on the day sheet whatever team somebody works in; other kinds are left
 * out.
 */
const SITE_WIDE = new Set(["doors", "curfew"]);

/**
 * Rows have text ids, but requests and places refer to them by number, hence the Number calls here
 * and below.
 */
const pendingOf = (world: World, { id }: VolunteerRow) =>
  shiftRequests(world).all((row) => row.volunteer_id === Number(id) && row.status === "pending");

/**
 * The places that count for the page: a place that was declined or removed, or whose shift is gone
 * or off, drops out. placeFor looks in the same list, so such a place can't be confirmed or asked
 * about either. Start times are sorted as text, which needs them all in one format.
 */
function placesWithShift(world: World, row: VolunteerRow) {
  return placesOf(world, refOf(row))
    .filter(({ status }) => status !== "declined" && status !== "removed")
    .flatMap((place) => {
      const shift = shifts(world).find(place.shift_id);
      return shift && !isOff(world, shift) ? [{ place, shift }] : [];
    })
    .toSorted((one, other) => one.shift.starts_at.localeCompare(other.shift.starts_at));
}

/** Why somebody can't pick a shift; "" where they can. */
function reasonAgainst(world: World, shift: ShiftRow, row: VolunteerRow, places: PlaceRow[]): string {
  // Both are text in the event's clock, and a shift that starts at this very moment counts as
  // started.
  if (shift.starts_at <= clockOf(world, shift.eventId)) return "started";
  // Only held places count, so somebody who was removed from a shift may pick it again.
  if (places.some((place) => isHeld(place) && place.shift_id === Number(shift.id))) return "already_on_shift";
  // Before a clash, which a swap may do away with.
  if (missingFor(world, shift, refOf(row)).length) return "missing_documents";
  // Times at which they said they are unavailable don't stop them from picking; the first clash of
  // another kind does. With none, kind stays "", which callers read as no objection.
  const { kind = "" } =
    clashesOf(world, shift, refOf(row), "", places).find((each) => each.kind !== "unavailable") ?? {};
  // The page gets one code for both: a drive that clashes is told as "overlap".
  return kind === "driving" ? "overlap" : kind;
}

/** The places that somebody may pick. Shifts for which they may be too young are offered by the team. */
function placesLeft(world: World, shift: ShiftRow, row: VolunteerRow): number {
  // Anybody not known to be under 18 counts as exactly 18, and an under-18 as 0, as their true age
  // isn't known. So a min_age of 18 is open to the first and one of 21 isn't, while even a min_age
  // of 14 is closed to the second.
  const knownAge = isUnder18(world, refOf(row)) ? 0 : 18;
  return isOff(world, shift) || (shift.min_age ?? 0) > knownAge ? 0 : staffingOf(world, shift).open_places;
}

function showPage(world: World, link: LinkRow, row: VolunteerRow) {
  const { eventId } = row;
  const own = placesWithShift(world, row);
  // Unlike own, this list isn't cut down to what the page shows; it is what reasonAgainst looks
  // through for clashes.
  const places = allPlacesOf(world, eventId, refOf(row));
  const requests = pendingOf(world, row);
  const induction = inductions(world).all((each) => each.eventId === eventId)[0];
  const doneAt = inductionDoneAt(world, eventId, refOf(row));
  const now = clockOf(world, eventId);
  return {
    ...headerOfLink(world, link),
    full_name: row.full_name,
    is_accepted: ["confirmed", "completed"].includes(row.status),
    link_ends_at: link.endsAt && toIso(link.endsAt),
    induction: induction && {
      briefing: induction.briefing,
      has_document: !!induction.url,
      done_at: doneAt ? toIso(doneAt) : null,
    },
    shifts: own.map(({ place, shift }) => {
      // Ties a pending request to its place, so that the page can show it there and offer to
      // withdraw it by its id.
      const request = requests.find(({ assignment_id }) => assignment_id === Number(place.id));
      return {
        ...shownToWorkers(world, shift),
        assignment_id: Number(place.id),
        status: place.status,
        request: request ? { id: Number(request.id), kind: request.kind } : null,
      };
    }),
    open_shifts: shifts(world)
      .all((shift) => shift.eventId === eventId && !shift.organisation_id && shift.starts_at > now)
      .map((shift) => ({ shift, places_left: placesLeft(world, shift, row) }))
      .filter(({ places_left }) => places_left)
      .toSorted((one, other) => one.shift.starts_at.localeCompare(other.shift.starts_at))
      .map(({ shift, places_left }) => ({
        ...shownToWorkers(world, shift),
        id: Number(shift.id),
        places_left,
        reason: reasonAgainst(world, shift, row, places),
      })),
    is_picking_locked: false,
    days: [...new Set(own.map(({ shift }) => workDayOf(world, eventId, shift.starts_at)))],
    documents: staffDocuments(world)
      .all(({ person_ref, status }) => person_ref === nameRef(refOf(row)) && status !== "removed")
      .map(({ id, kind, filename, status }) => ({ id: Number(id), kind, filename, status })),
  };
}

/**
 * A shift belongs to the work day on which it starts, as workDayOf has it. Leads come from the
 * departments of that day's shifts, so a day without shifts names none.
 */
function daySheetOf(world: World, row: VolunteerRow, day: string) {
  const own = placesWithShift(world, row).filter(({ shift }) => workDayOf(world, row.eventId, shift.starts_at) === day);
  return {
    shifts: own.map(({ shift }) => shownToWorkers(world, shift)),
    key_times: cuesOn(world, row.eventId, day)
      .filter(({ kind }) => SITE_WIDE.has(kind))
      .map(({ starts_at, title, stage_id }) => ({ starts_at, title, stage: stages(world).find(stage_id ?? "")?.name })),
    leads: departmentsOf(world, row.eventId)
      .filter(({ name }) => own.some(({ shift }) => isOfTeam(shift.department, name)))
      .flatMap(({ id, name: team }) =>
        membersOf(world, id)
          .filter(({ is_lead }) => is_lead)
          .map(({ name, phone }) => ({ team, name, phone })),
      ),
  };
}

/** A volunteer's own page. Every write answers with the whole page. */
export function addVolunteerPage({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "volunteer", eventId: "101", subjectId: "2", person: "Kwame Boateng" });
  const path = "/api/links/volunteer/:token";

  // The volunteer comes from the link and never from what was sent, so a holder can act only as
  // themselves.
  function opened(c: Context) {
    const link = openLink(c, "volunteer");
    return { link, row: volunteerFor(world, link.eventId, link.subjectId) };
  }
  // Adds a write under the page's path. The deed runs inside oncePerRequestKey, but the page is
  // built outside it, so a deed that is skipped still gets the page as it stands now. A Refusal
  // thrown in the deed ends the request before that. Paths without an id, such as the induction's,
  // hand "" to act.
  function post<Sent extends object>(deed: string, act: (row: VolunteerRow, id: string, sent: Sent) => unknown): void {
    app.post(`${path}/${deed}`, async (c) => {
      const { link, row } = opened(c);
      const sent = await readAttributes<Sent>(c);
      oncePerRequestKey(c, world, () => void act(row, c.req.param("id") ?? "", sent), sent);
      return c.json({ data: showPage(world, link, row) });
    });
  }
  // Looks only among the volunteer's own places, so somebody else's id gets the same 409 as a
  // place that has gone.
  function placeFor(row: VolunteerRow, id: string) {
    const found = placesWithShift(world, row).find(({ place }) => place.id === id);
    if (!found) throw new Refusal(409, "You aren't on this shift any more", { code: "not_on_shift" });
    return found.place;
  }

  app.get(path, (c) => {
    const { link, row } = opened(c);
    return c.json({ data: showPage(world, link, row) });
  });
  app.get(`${path}/day-sheet`, (c) => c.json({ data: daySheetOf(world, opened(c).row, c.req.query("day") ?? "") }));
  app.get(`${path}/induction-document`, (c) => {
    const { eventId } = opened(c).row;
    return c.json({ data: { url: inductions(world).all((each) => each.eventId === eventId)[0]?.url ?? "" } });
  });

  // Checks everything again, as the page may have been open for a while. An unknown shift, one of
  // another event and a volunteer who isn't confirmed all end as "shift_full"; only then is a
  // reason of the volunteer's own given.
  post("shifts/:id/pick", (row, id) => {
    const shift = shifts(world).find(id);
    const isOpen = shift?.eventId === row.eventId && placesLeft(world, shift, row) > 0;
    if (!isOpen || row.status !== "confirmed") throw new Refusal(409, "No place is left", { code: "shift_full" });
    const code = reasonAgainst(world, shift, row, allPlacesOf(world, row.eventId, refOf(row)));
    if (code) throw new Refusal(409, "You can't pick this shift", { code });
    putOnShift(world, shift, refOf(row), { status: "confirmed" });
  });
  post("places/:id/confirm", (row, id) => {
    const place = placeFor(row, id);
    // Only an invitation changes; confirming any other place does nothing and answers with the
    // page.
    if (place.status === "invited") changePlace(world, place, { status: "confirmed" });
  });
  post<{ kind: string; swap_shift_id: number | null; note: string }>("places/:id/requests", (row, id, sent) => {
    const place = placeFor(row, id);
    // A place has one pending request at a time: a second is dropped without an error, and the
    // page shows the first.
    if (pendingOf(world, row).some(({ assignment_id }) => assignment_id === Number(place.id))) return;
    const { kind, note } = sent;
    // Nothing here checks whether the volunteer could work the wished shift; that comes when the
    // team approves.
    const swap = kind === "swap" ? shifts(world).find(sent.swap_shift_id ?? "") : undefined;
    // wished keeps the times as they were when asked, even if the shift is moved later. Without a
    // swap, both it and swap_shift_id are null.
    enter(world, "shift_request", shiftRequests, {
      eventId: row.eventId,
      volunteer_id: Number(row.id),
      assignment_id: Number(place.id),
      kind,
      swap_shift_id: swap ? Number(swap.id) : null,
      wished: swap ? { starts_at: swap.starts_at, ends_at: swap.ends_at } : null,
      status: "pending",
      note: note || null,
    });
  });
  post("requests/:id/withdraw", (row, id) => {
    // Once answered, a request is no longer pending and isn't found, so a decision can't be
    // withdrawn from this side.
    const request = pendingOf(world, row).find((each) => each.id === id);
    if (!request) throw new Refusal(409, "The team has answered this", { code: "request_answered" });
    amend(world, "shift_request", request, { status: "withdrawn" });
  });
  post("induction", (row) => confirmInduction(world, row.eventId, refOf(row), row.full_name));
  // Takes a form with a file rather than attributes, so it can't use post above, but keeps the
  // same order: the deed once, then the page.
  app.post(`${path}/documents`, async (c) => {
    const { link, row } = opened(c);
    const file = await fileIn(c);
    const { kind } = await c.req.parseBody();
    // Also what oncePerRequestKey is given as the content sent, so it has the file's name but not
    // the file.
    const document = { person_ref: nameRef(refOf(row)), kind: String(kind), filename: file.name };
    // The file is kept inside the deed, so it is stored only when the document's row is entered
    // too.
    const add = () =>
      void enter(world, "staff_document", staffDocuments, {
        ...staffDocumentFields,
        ...document,
        eventId: row.eventId,
        url: keepFile(world, file),
      });
    oncePerRequestKey(c, world, add, document);
    return c.json({ data: showPage(world, link, row) });
  });
}
