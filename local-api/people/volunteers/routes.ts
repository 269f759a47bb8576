import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { datesOf } from "../../artists/programme.ts";
import { staffDocuments } from "../../artists/requests/staff-documents.ts";
import { csvFile, sendFile } from "../../files.ts";
import { paged, pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor, type RightOn } from "../../rights.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { announce, showRecord } from "../../workspace/changes.ts";
import { amend } from "../../workspace/collection.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { World } from "../../world.ts";
import { inductionDoneAt } from "../inductions-done.ts";
import { nameRef } from "../person-ref.ts";
import { clashesOf } from "../rota/candidates.ts";
import { missingFor } from "../rota/documents.ts";
import { allPlacesOf, changePlace, clockOf, moveToShift, type PlaceRow } from "../rota/staffing.ts";
import { shiftPlaces } from "../shift-places.ts";
import { shifts, staffingOf, type ShiftRow } from "../shifts.ts";
import { volunteers } from "../volunteers.ts";
import { decideOrSuggest, linkOf, newLinkFor, readNew, refOf, sendLinks } from "./programme.ts";
import { stopLinksOf, volunteerFor, volunteersAt, write, type Decision, type VolunteerRow } from "./programme.ts";
import { applicationOf, invitations, programmeFields, programmeOf, shiftRequests } from "./records.ts";
import { removeDetails } from "./remove-details.ts";
import { earlierEvents, earnersOf, giveReward, hoursAt, returningFrom, ruleFor, workOf } from "./worked.ts";

/** Who took which of the files that hold people's details. */
const downloads = table<{ id: string; file: string; userId: string; at: string }>();

type RequestRow = ReturnType<ReturnType<typeof shiftRequests>["all"]>[number];

function showRequest(world: World, { eventId: _, wished: _wished, ...request }: RequestRow) {
  const shiftOf = (id: number | null | undefined) => {
    const shift = shifts(world).find(id ?? "");
    return shift && { ...shift, id: Number(shift.id) };
  };
  return {
    ...request,
    id: Number(request.id),
    volunteer_name: volunteers(world).find(request.volunteer_id)?.full_name ?? "",
    shift: shiftOf(shiftPlaces(world).find(request.assignment_id)?.shift_id) ?? null,
    swap_shift: shiftOf(request.swap_shift_id) ?? null,
  };
}

/** As the rota does, for whoever lacks a document or is busy at that time. The shift that they give up doesn't count. */
function refuseSwap(world: World, given: PlaceRow, swap: ShiftRow): void {
  if (missingFor(world, swap, given).length)
    throw new Refusal(409, "They lack a document for the other shift", { code: "missing_documents" });
  const kept = allPlacesOf(world, given.eventId, given).filter(({ id }) => id !== given.id);
  if (clashesOf(world, swap, given, "", kept).some(({ kind }) => kind === "overlap" || kind === "driving"))
    throw new Refusal(409, "They are busy at that time", { code: "overlap" });
}

export function addVolunteeringRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/volunteering";
  const asker = (c: Context, right: RightOn<"event"> = "event.edit") => ({
    eventId: eventFor(c, right).id,
    user: userFor(c, "signedIn"),
  });
  const hasBegun = (shift?: ShiftRow) => !!shift && shift.starts_at <= clockOf(world, shift.eventId);
  const shiftLeftBy = ({ assignment_id }: RequestRow) =>
    shifts(world).find(shiftPlaces(world).find(assignment_id)?.shift_id ?? "");
  const pendingAt = (eventId: string) =>
    shiftRequests(world).all(
      (row) => row.eventId === eventId && row.status === "pending" && !hasBegun(shiftLeftBy(row)),
    );

  addTile("volunteers", (_, eventId) => ({
    count: volunteersAt(world, eventId).length,
    needsAttention: pendingAt(eventId).length,
  }));

  function showProgramme(eventId: string) {
    const { form_key, state, closes_at, roles, questions, rewards, version } = programmeOf(world, eventId);
    const pending_requests = new Set(pendingAt(eventId).map(({ volunteer_id }) => volunteer_id)).size;
    const without_page = volunteersAt(world, eventId).filter(
      (row) => row.status === "confirmed" && row.email && linkOf(world, row).state !== "active",
    ).length;
    const form_path = `/volunteer-application/${form_key}`;
    return {
      state,
      closes_at,
      roles,
      questions,
      rewards,
      version,
      days: datesOf(world, eventId),
      form_path,
      pending_requests,
      without_page,
    };
  }

  app.get(path, (c) => c.json({ data: showProgramme(asker(c, "event.workspace").eventId) }));

  app.put(path, async (c) => {
    const { eventId } = asker(c);
    const sent = await readAttributes<Partial<typeof programmeFields> & { expected_version?: number }>(c);
    const row = programmeOf(world, eventId);
    if (sent.expected_version !== undefined && sent.expected_version !== row.version)
      throw new Refusal(409, "Somebody else has changed this", {
        code: "version_conflict",
        data: showProgramme(eventId),
      });
    const names = Object.keys(programmeFields).filter((name) => name in sent) as (keyof typeof programmeFields)[];
    const questions = sent.questions ?? row.questions;
    refuseFields({ questions: questions.some(({ label }) => !label.trim()) && "Every question needs a text" });
    const named = <Row extends { key?: string }>(rows: Row[]) =>
      rows.map((each) => ({ ...each, key: each.key || crypto.randomUUID() }));
    Object.assign(row, Object.fromEntries(names.map((name) => [name, sent[name]])), { version: row.version + 1 });
    Object.assign(row, { questions: named(questions), rewards: named(sent.rewards ?? row.rewards) });
    announce(world, "volunteer_programme", { before: row, after: row });
    return c.json({ data: showProgramme(eventId) });
  });

  app.get(`${path}/applications/:id`, (c) => {
    const { eventId, user } = asker(c);
    const row = volunteerFor(world, eventId, c.req.param("id"));
    const seesPrivate = may(world, user, "event.manage", eventId);
    const { answers, moreAnswers, ...application } = applicationOf(world, row.id);
    const { questions } = programmeOf(world, eventId);
    const documents = staffDocuments(world).all((each) => each.person_ref === nameRef(refOf(row)));
    const done = inductionDoneAt(world, eventId, refOf(row));
    return c.json({
      data: {
        ...application,
        ...showRecord(world, user, row, "volunteer"),
        answers: [
          ...questions
            .filter((question) => seesPrivate || !question.private)
            .map(({ key, label }) => ({ key, label, answer: [answers[key] ?? ""].flat().filter(Boolean) })),
          ...moreAnswers.map(({ question, answer }) => ({ key: question, label: question, answer: [answer] })),
        ],
        link: linkOf(world, row),
        induction_done_at: done ? toIso(done) : null,
        documents: documents.map((each) => ({ ...each, id: Number(each.id), url: undefined })),
        requests: shiftRequests(world)
          .all(({ volunteer_id }) => volunteer_id === Number(row.id))
          .map((request) => showRequest(world, request)),
      },
    });
  });

  /** A write on the programme, carried out once for each request key. */
  function post<Sent extends object>(
    route: string,
    act: (asked: { eventId: string; user: ReturnType<typeof userFor>; sent: Sent; c: Context }) => object | void,
    right?: RightOn<"event">,
  ): void {
    app.post(`${path}/${route}`, async (c) => {
      const sent = await readAttributes<Sent>(c);
      const asked = { ...asker(c, right), sent, c };
      return c.json({ data: oncePerRequestKey(c, world, () => act(asked) ?? {}, sent) });
    });
  }
  const named = (c: Context, eventId: string): VolunteerRow => volunteerFor(world, eventId, c.req.param("id")!);

  post("readings", ({ eventId }) => ({ queued: readNew(world, eventId) }));
  post<Decision>("decisions", ({ eventId, user, sent }) => decideOrSuggest(world, eventId, sent, user));
  post("links", ({ eventId, user, sent }) => sendLinks(world, eventId, sent, user));
  post("applications/:id/link", ({ eventId, c }) => {
    const row = named(c, eventId);
    if (row.status !== "confirmed") throw new Refusal(409, "Accept them first", { code: "not_accepted" });
    return { path: newLinkFor(world, row) };
  });
  post("applications/:id/stop-link", ({ eventId, c }) => stopLinksOf(world, named(c, eventId)));
  post<{ reason?: string }>(
    "applications/:id/remove-details",
    ({ eventId, user, c }) => removeDetails(world, named(c, eventId), user),
    "event.manage",
  );

  const documentFor = (c: Context, eventId: string) => {
    const row = staffDocuments(world).find(c.req.param("id"));
    if (row?.eventId !== eventId) throw new Refusal(404, "This document isn't there any more");
    return row;
  };
  post<{ expected_version?: number }>(
    "documents/:id/:step{accept|reject}",
    ({ eventId, user, c, sent }) => {
      const row = documentFor(c, eventId);
      if (sent.expected_version !== undefined && sent.expected_version !== row.version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict" });
      amend(world, "staff_document", row, { status: c.req.param("step") === "accept" ? "accepted" : "rejected" }, user);
    },
    "event.manage",
  );
  app.get(`${path}/documents/:id/file`, async (c) => {
    const { eventId, user } = asker(c, "event.manage");
    const { url, id } = documentFor(c, eventId);
    if (!url) throw new Refusal(404, "This file isn't there any more");
    downloads(world).create({ file: `document ${id}`, userId: user.id, at: toIso(world.now()) });
    return app.request(url, { headers: c.req.header() });
  });

  app.get(`${path}/requests`, (c) => {
    const page = pageOf(pendingAt(asker(c, "event.workspace").eventId), c.req.query(), 20);
    return c.json(paged.meta({ ...page, rows: page.rows.map((row) => showRequest(world, row)) }));
  });
  post<{ decision?: string; expected_version?: number }>("requests/:id/decision", ({ eventId, user, c, sent }) => {
    const row = shiftRequests(world).find(c.req.param("id"));
    if (row?.eventId !== eventId) throw new Refusal(404, "This request isn't there any more");
    if (row.status !== "pending" || (sent.expected_version ?? row.version) !== row.version)
      throw new Refusal(409, "Somebody else has answered this", {
        code: "version_conflict",
        data: showRequest(world, row),
      });
    const place = shiftPlaces(world).find(row.assignment_id);
    const swap = shifts(world).find(row.swap_shift_id ?? "");
    if (sent.decision === "approve") {
      if (!place || !/^(invited|confirmed)$/.test(place.status))
        throw new Refusal(409, "They aren't on this shift any more", { code: "place_changed" });
      if (hasBegun(shiftLeftBy(row)) || hasBegun(swap)) throw new Refusal(409, "This shift has begun");
      if (row.kind === "swap" && (!swap || swap.cancelled || !staffingOf(world, swap).open_places))
        throw new Refusal(409, "The other shift is full", { code: "no_open_places" });
      if (swap) refuseSwap(world, place, swap);
    }
    const status = sent.decision === "approve" ? "approved" : "declined";
    amend(world, "shift_request", row, { status }, user);
    if (place && status === "approved")
      if (swap) moveToShift(world, place, swap, row.wished ?? swap, user);
      else changePlace(world, place, { status: "removed" }, user);
    const person = volunteerFor(world, eventId, row.volunteer_id);
    const message = `Hello {first_name},\n\nYour request to ${row.kind} a shift was ${status}. Your page shows your shifts.`;
    if (person.email) write(world, eventId, person, { subject: "Your shifts at {event_name}", message });
    return showRequest(world, row);
  });

  app.get(`${path}/hours`, (c) => c.json({ data: hoursAt(world, asker(c, "event.workspace").eventId) }));
  app.get(`${path}/hours/file`, (c) => {
    const { eventId, user } = asker(c);
    downloads(world).create({ file: `hours of ${eventId}`, userId: user.id, at: toIso(world.now()) });
    const rows = hoursAt(world, eventId).map(({ full_name, hours }) => [full_name, hours]);
    return sendFile(c, csvFile("volunteer-hours.csv", [["Name", "Hours"], ...rows]));
  });

  app.get(`${path}/rewards/:key`, (c) => {
    const { eventId } = asker(c);
    const rows = earnersOf(world, eventId, ruleFor(world, eventId, c.req.param("key")));
    const data = rows.map((row) => ({
      volunteer_id: Number(row.id),
      full_name: row.full_name,
      has_email: !!row.email,
      shifts_worked: workOf(world, row).worked,
    }));
    return c.json({ data });
  });
  post(
    "rewards/:key",
    ({ eventId, c }) => giveReward(world, eventId, ruleFor(world, eventId, c.req.param("key")!)),
    "event.manage",
  );

  app.get(`${path}/returning`, (c) => {
    const events = earlierEvents(world, asker(c).eventId);
    return c.json({
      data: events.map(({ id, displayName, startDate }) => ({ id, name: displayName, starts_at: startDate })),
    });
  });
  app.get(`${path}/returning/:earlierId`, (c) =>
    c.json({ data: returningFrom(world, asker(c).eventId, c.req.param("earlierId")) }),
  );
  post<{ from_event_id?: number; volunteer_ids?: number[]; subject?: string; message?: string }>(
    "returning",
    ({ eventId, sent }) => {
      const { state, form_key } = programmeOf(world, eventId);
      if (state !== "open") throw new Refusal(409, "Open applications first", { code: "form_closed" });
      const { subject = "", message = "", volunteer_ids = [] } = sent;
      const people = returningFrom(world, eventId, String(sent.from_event_id)).filter(({ volunteer_id }) =>
        volunteer_ids.includes(volunteer_id),
      );
      for (const { volunteer_id } of people) {
        const token = crypto.randomUUID();
        invitations(world).add({ id: token, eventId, volunteerId: String(volunteer_id) });
        const row = volunteers(world).find(volunteer_id)!;
        write(world, eventId, row, { subject, message }, `/volunteer-application/${form_key}/${token}`);
      }
      return { sent: people.length };
    },
  );
}
