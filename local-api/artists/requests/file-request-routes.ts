/*
 * Lets those who may edit an event ask teams for files, and then accept, send back, give more time
 * for or add to what comes in. Saving a request derives its targets, one for each team; once it is
 * written, new targets are asked, moved deadlines are announced and reminders are set by the
 * clock. The routes for a single target go through one lookup that checks the right and ties the
 * request to the event. Their changes are noted in the request's history, and the answer is the
 * whole request again.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { showRecord } from "../../workspace/changes.ts";
import { addCollection } from "../../workspace/collection.ts";
import { fileIn } from "../document-files.ts";
import {
  askTeam,
  changeTarget,
  emailTeam,
  FILE_REQUEST,
  fileRequestFields,
  fileRequests,
  nameOfTeam,
  noted,
  remindLater,
  statusOf,
  stillOwes,
  takeFile,
  targetsFor,
  tellDeadline,
  type FileRequestRow,
  type Target,
} from "./file-requests.ts";

export function addFileRequestRoutes(api: Api): void {
  const { app, world } = api;

  const { addAction } = addCollection<FileRequestRow>(api, {
    path: "file-requests",
    kind: FILE_REQUEST,
    table: fileRequests,
    fields: fileRequestFields,
    readers: "event.edit",
    // The address of each file is taken out of the record; the last route here hands it out for
    // one file at a time. The status is worked out anew, so that a late target reads "overdue"
    // without being stored as such.
    also: (_, row) => ({
      targets: row.targets.map(({ files, ...target }) => ({
        ...target,
        request_id: Number(row.id),
        name: nameOfTeam(world, target),
        status: statusOf(world, target as Target),
        files: files.map(({ url: _url, ...file }) => file),
      })),
    }),
    check: ({ title, organisation_ids }) => ({
      title: !title.trim() && "Required",
      organisation_ids: !organisation_ids.length && "Choose a team",
    }),
    // Starting from no targets, the teams get the ids 1, 2 and so on, each with the request's own
    // deadline.
    onCreate(row, { user }) {
      const fresh = { ...row, status: "open", targets: [], history: [] };
      return { status: "open", targets: targetsFor(fresh), history: noted(world, fresh, "created", { user }) };
    },
    // A team that is no longer chosen loses its target here, and the files listed in it.
    onChange: (row) => ({ targets: targetsFor(row) }),
    onWritten({ before, after }, { user }) {
      if (!after) return;
      // Whoever was given another day keeps it.
      const moved = (target: Target) => before?.due_at === target.due_at && { due_at: after.due_at };
      // If the request moves from the 1st to the 5th, a target due on the 1st moves along, and one
      // that was given the 8th stays. This must come before the loop, which compares each target's
      // day with its earlier one.
      after.targets = after.targets.map((target) => ({ ...target, ...moved(target) }));
      for (const target of after.targets) {
        const known = before?.targets.find(({ id }) => id === target.id);
        if (!known) askTeam(world, after, target, "request", { user });
        else if (known.due_at !== target.due_at) tellDeadline(world, after, target);
        // Also true for a new target, which has no earlier day. A reminder set for the old day or
        // the old number of days does nothing when its time comes, so a new one is needed.
        if (known?.due_at !== target.due_at || before?.remind_days !== after.remind_days)
          remindLater(world, after, target);
      }
    },
  });
  addAction("close", (row, { user }) => ({ status: "closed", history: noted(world, row, "closed", { user }) }));
  addAction("reopen", (row, { user }) => ({ status: "open", history: noted(world, row, "reopened", { user }) }));
  addAction("remind", (row, { user, sent }) => {
    const { target_ids: ids = [], kind = "reminder" } = sent as { target_ids?: number[]; kind?: string };
    // Teams that have sent their file, or had it accepted, are passed over even if they were
    // picked.
    const asked = row.targets.filter((target) => ids.includes(target.id) && stillOwes(target));
    // The filter also sends: askTeam emails the team, notes it and answers whether it went out.
    // One team reached is enough for success.
    const reached = asked.filter((target) => askTeam(world, row, target, kind, { user }));
    if (!reached.length) throw new Refusal(422, "No email went out", { code: "no_email" });
  });

  const at = "/api/event/:eventId/file-requests/:request/targets/:target";

  /** The team's part of a request, for somebody who runs the event. */
  function opened(c: Context) {
    const { id: eventId } = eventFor(c, "event.edit");
    const row = fileRequests(world).find(c.req.param("request"));
    // A request of another event is treated as missing, since the right was checked only for the
    // event in the path.
    const target = row?.eventId === eventId && row.targets.find(({ id }) => String(id) === c.req.param("target"));
    if (!row || !target) throw new Refusal(404, "This request doesn't exist any more");
    return { row, target, user: userFor(c, "signedIn") };
  }

  // Each step only checks its input and says what to change and what to call it in the history;
  // carryOut does the rest.
  const steps = {
    accept: (target: Target, { expires_on = null }: { expires_on?: string | null }) => {
      if (!target.files.length) throw new Refusal(422, "They haven't sent a file yet");
      return { values: { status: "accepted", expires_on, reason: null }, kind: "accepted" };
    },
    "send-back": (_: Target, { reason = "" }: { reason?: string }) => {
      if (!reason.trim()) throw new Refusal(422, "Say what they should change");
      return { values: { status: "sent_back", reason }, kind: "sent_back" };
    },
    "more-time": (_: Target, { due_at = null }: { due_at?: string | null }) => ({
      values: { due_at },
      kind: "more_time",
    }),
  };

  app.post(`${at}/:step{accept|send-back|more-time}`, async (c) => {
    const { row, target, user } = opened(c);
    const sent = await readAttributes<{ document_id?: number; expires_on?: string; reason?: string; due_at?: string }>(
      c,
    );
    const step = c.req.param("step") as keyof typeof steps;
    function carryOut() {
      // The newest file comes first in the list. Whoever judged an older one is stopped, so that a
      // file nobody has looked at isn't accepted.
      if (sent.document_id && sent.document_id !== target.files[0]?.document_id)
        throw new Refusal(409, "They have sent another file since");
      const { values, kind } = steps[step](target, sent);
      changeTarget(world, row, target, values, kind, { user });
      if ("due_at" in values) {
        // The target in hand still has the old day. With that, the reminder would find another day
        // on the record when it fires and stay silent.
        const later = { ...target, ...values };
        remindLater(world, row, later);
        tellDeadline(world, row, later);
      }
      // Accepting sets the reason to null, so only sending back emails one.
      if ("reason" in values && values.reason)
        emailTeam(world, row, target, `Send it again: ${row.title}`, values.reason);
      return true;
    }
    oncePerRequestKey(c, world, carryOut, sent);
    return c.json({ data: showRecord(world, user, row, FILE_REQUEST) });
  });

  app.post(`${at}/files`, async (c) => {
    const { row, target, user } = opened(c);
    const file = await fileIn(c);
    const { expires_on } = await c.req.parseBody();
    const sent = { name: file.name, size: file.size, expires_on };
    // Taking a file is asynchronous; without waiting, the record below could be shown before the
    // file is in it.
    await oncePerRequestKey(
      c,
      world,
      () => takeFile(world, row, target, { file, expires_on: String(expires_on || "") || null }, { user }),
      sent,
    );
    return c.json({ data: showRecord(world, user, row, FILE_REQUEST) }, 201);
  });

  app.get(`${at}/files/:document`, (c) => {
    const { target } = opened(c);
    // Searched among this target's files only, so the id of another team's document gives 404.
    const file = target.files.find(({ document_id }) => String(document_id) === c.req.param("document"));
    if (!file) throw new Refusal(404, "This file doesn't exist any more");
    return c.json({ data: { url: file.url } });
  });
}
