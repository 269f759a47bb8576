/*
 * Lets an event's editors set which documents its shifts need, see who has to give what, and add,
 * accept, reject or remove what people give. The requirements go through a ready-made collection;
 * the other routes are written out and begin by asking eventFor for "event.edit". A change is made
 * with enter or amend under one kind name, and the answer is the row as showRecord gives it to
 * that user. A document that is replaced or removed keeps its row, with the status "removed".
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameRef, refIn } from "../../people/person-ref.ts";
import { personOf, workerNameOf } from "../../people/person.ts";
import { givenUnasked, needsAt } from "../../people/rota/documents.ts";
import { shiftsPageOf } from "../../people/rota/staffing.ts";
import { isHeld, shiftPlaces } from "../../people/shift-places.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { kindViews, showRecord } from "../../workspace/changes.ts";
import { addCollection, amend, enter } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { fileIn, keepFile } from "../document-files.ts";
import { staffDocumentFields, staffDocuments, staffRequirementFields, staffRequirements } from "./staff-documents.ts";
import type { StaffDocumentRow } from "./staff-documents.ts";

const DOCUMENT = "staff_document";

export function addStaffDocumentRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/staff-documents";

  // What volunteers add on their own page has a kind, and is for owners and admins alone.
  kindViews.set(DOCUMENT, {
    readers: "event.edit",
    mayRead: (user, row) => !(row as StaffDocumentRow).kind || may(world, user, "event.manage", row.eventId),
  });
  // Gives undefined for a row of another event and for one with a kind, so the routes below treat
  // both like a missing id, and nobody can change what volunteers added by themselves through
  // them.
  const documentAt = (eventId: string, id: string | number) => {
    const row = staffDocuments(world).find(id);
    return row?.eventId === eventId && !row.kind ? row : undefined;
  };

  addCollection(api, {
    path: "document-requirements",
    kind: "document_requirement",
    table: staffRequirements,
    fields: staffRequirementFields,
    readers: "event.edit",
    check: ({ title, scope, scope_value }) => ({
      title: !title.trim() && "Required",
      scope_value: scope !== "everyone" && !scope_value && "Required",
    }),
  });

  app.get(`${path}/people`, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const places = shiftPlaces(world).all((place) => place.eventId === eventId && isHeld(place));
    // Somebody with several shifts comes once, with the needs of all their places together. A
    // group has at least one row, so own[0] is there.
    const people = [...groupBy(places, nameRef)].map(([ref, own]) => ({
      ref,
      name: workerNameOf(world, own[0]!),
      needs: [...needsAt(world, own), ...givenUnasked(world, own)],
    }));
    return c.json({ data: people });
  });

  app.post(path, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const { person_ref, requirement_id, expires_on, file } = (await c.req.parseBody()) as Record<string, string | File>;
    // A negative number stands for a document instead of a requirement: "-12" finds no requirement
    // 12 but document 12, which the new one then replaces.
    const requirement = staffRequirements(world).find(String(requirement_id));
    // In place of one that they had given unasked.
    const before = documentAt(eventId, -Number(requirement_id));
    // With neither a requirement nor an earlier document, itsEvent is undefined and the request
    // ends in the 404, as it does for a requirement of another event.
    const { eventId: itsEvent, title = "" } = requirement ?? before ?? {};
    if (itsEvent !== eventId) throw new Refusal(404, "This document isn't asked for any more");
    const given = file ? await fileIn(c) : undefined;
    const values = {
      ...staffDocumentFields,
      eventId,
      person_ref: String(person_ref),
      requirement_id: requirement ? Number(requirement.id) : null,
      title,
      filename: given?.name ?? "",
      expires_on: expires_on ? String(expires_on) : null,
      // Whoever adds it has seen it.
      status: "accepted",
    };
    // Handed to oncePerRequestKey instead of being run here, so removing the old row, keeping the
    // file and entering the new row stand or fall together.
    const add = () => {
      if (before) amend(world, DOCUMENT, before, { status: "removed" }, user);
      return enter(world, DOCUMENT, staffDocuments, { ...values, url: given ? keepFile(world, given) : null }, user);
    };
    return c.json({ data: showRecord(world, user, oncePerRequestKey(c, world, add, values)) }, 201);
  });

  // The pattern lets through just these three words, so the lookup of the status further down has
  // an entry for whatever arrives.
  app.post(`${path}/:id/:step{accept|reject|remove}`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const row = documentAt(eventId, c.req.param("id"));
    if (!row) throw new Refusal(404, "This document doesn't exist any more");
    const { reason = "", expected_version } = await readAttributes<{ reason?: string; expected_version?: number }>(c);
    // A caller that sends no version skips this check. The refusal carries the row as it is now.
    if (expected_version !== undefined && expected_version !== row.version)
      throw new Refusal(409, "Somebody else has changed this", { data: showRecord(world, user, row) });
    const step = c.req.param("step");
    if (step === "reject" && !reason.trim()) throw new Refusal(422, "Say what they should change");
    const status = { accept: "accepted", reject: "rejected", remove: "removed" }[step];
    // Accepting or removing sets the reason back to null, so one from an earlier rejection doesn't
    // linger.
    amend(world, DOCUMENT, row, { status, rejected_reason: step === "reject" ? reason : null }, user);
    const person = refIn(row.person_ref);
    // False for the other steps and undefined for a person without an email; either way the row is
    // changed and no email goes out.
    const to = step === "reject" && personOf(world, person)?.email;
    if (to)
      sendEventEmail(world, eventId, {
        to,
        subject: `Send it again: ${row.title || row.filename}`,
        text: reason,
        link: { label: "Send the document", path: shiftsPageOf(world, eventId, person) },
      });
    return c.json({ data: showRecord(world, user, row) });
  });
}
