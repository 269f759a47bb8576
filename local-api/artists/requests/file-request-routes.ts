import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { outsidePage } from "../../outside/frame.ts";
import { links, openLink } from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { toApiTime } from "../../times.ts";
import { showRecord } from "../../workspace/changes.ts";
import { addCollection } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { fileIn, readableText, takeDocument } from "../document-files.ts";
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
  stillOwes,
  targetsFor,
  type Actor,
  type FileRequestRow,
  type Target,
} from "./file-requests.ts";

/** A late answer reads as such until it comes. */
const statusOf = (world: World, target: Target): string =>
  target.status === "waiting" && target.due_at && target.due_at < toApiTime(world.now()) ? "overdue" : target.status;

export function addFileRequestRoutes(api: Api): void {
  const { app, world } = api;

  const { addAction } = addCollection<FileRequestRow>(api, {
    path: "file-requests",
    kind: FILE_REQUEST,
    table: fileRequests,
    fields: fileRequestFields,
    readers: "event.edit",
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
    onCreate(row, { user }) {
      const fresh = { ...row, status: "open", targets: [], history: [] };
      return { status: "open", targets: targetsFor(fresh), history: noted(world, fresh, "created", { user }) };
    },
    onChange: (row) => ({ targets: targetsFor(row) }),
    onWritten({ before, after }, { user }) {
      if (!after) return;
      // Whoever was given another day keeps it.
      const moved = (target: Target) => before?.due_at === target.due_at && { due_at: after.due_at };
      after.targets = after.targets.map((target) => ({ ...target, ...moved(target) }));
      for (const target of after.targets) {
        const known = before?.targets.find(({ id }) => id === target.id);
        if (!known) askTeam(world, after, target, "request", { user });
        if (known?.due_at !== target.due_at || before?.remind_days !== after.remind_days)
          remindLater(world, after, target);
      }
    },
  });
  addAction("close", (row, { user }) => ({ status: "closed", history: noted(world, row, "closed", { user }) }));
  addAction("reopen", (row, { user }) => ({ status: "open", history: noted(world, row, "reopened", { user }) }));
  addAction("remind", (row, { user, sent }) => {
    const { target_ids: ids = [], kind = "reminder" } = sent as { target_ids?: number[]; kind?: string };
    const asked = row.targets.filter((target) => ids.includes(target.id) && stillOwes(target));
    const reached = asked.filter((target) => askTeam(world, row, target, kind, { user }));
    if (!reached.length) throw new Refusal(422, "No email went out", { code: "no_email" });
  });

  const at = "/api/event/:eventId/file-requests/:request/targets/:target";

  /** The team's part of a request, for somebody who runs the event. */
  function opened(c: Context) {
    const { id: eventId } = eventFor(c, "event.edit");
    const row = fileRequests(world).find(c.req.param("request"));
    const target = row?.eventId === eventId && row.targets.find(({ id }) => String(id) === c.req.param("target"));
    if (!row || !target) throw new Refusal(404, "This request doesn't exist any more");
    return { row, target, user: userFor(c, "signedIn") };
  }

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
      if (sent.document_id && sent.document_id !== target.files[0]?.document_id)
        throw new Refusal(409, "They have sent another file since");
      const { values, kind } = steps[step](target, sent);
      changeTarget(world, row, target, values, kind, { user });
      if ("due_at" in values) remindLater(world, row, { ...target, ...values });
      if ("reason" in values && values.reason)
        emailTeam(world, row, target, `Send it again: ${row.title}`, values.reason);
      return true;
    }
    oncePerRequestKey(c, world, carryOut, sent);
    return c.json({ data: showRecord(world, user, row, FILE_REQUEST) });
  });

  /** A new file waits for a look. One that the event's own team adds has had it. */
  async function takeFile(row: FileRequestRow, target: Target, file: File, expires_on: string | null, by: Actor) {
    const text = await readableText(file);
    const user = by && "user" in by ? by.user : undefined;
    const { id, download_url } = takeDocument(world, { eventId: row.eventId, file, text }, user);
    const added = {
      document_id: Number(id),
      name: file.name,
      url: download_url!,
      added_at: toApiTime(world.now()),
      expires_on,
    };
    const now = row.targets.find((each) => each.id === target.id)!;
    changeTarget(world, row, now, { files: [added, ...now.files], status: "received", reason: null }, "file_added", by);
  }

  app.post(`${at}/files`, async (c) => {
    const { row, target, user } = opened(c);
    const file = await fileIn(c);
    const { expires_on } = await c.req.parseBody();
    const sent = { name: file.name, size: file.size, expires_on };
    await oncePerRequestKey(
      c,
      world,
      () => takeFile(row, target, file, String(expires_on || "") || null, { user }),
      sent,
    );
    return c.json({ data: showRecord(world, user, row, FILE_REQUEST) }, 201);
  });

  app.get(`${at}/files/:document`, (c) => {
    const { target } = opened(c);
    const file = target.files.find(({ document_id }) => String(document_id) === c.req.param("document"));
    if (!file) throw new Refusal(404, "This file doesn't exist any more");
    return c.json({ data: { url: file.url } });
  });

  /** Where a team sends what it is asked for. */
  const page = "/_outside/files/:token";
  function askedOf(c: Context) {
    const link = openLink(c, "organisation");
    const asked = fileRequests(world)
      .all(({ eventId, status }) => eventId === link.eventId && status === "open")
      .flatMap((row) => {
        const target = row.targets.find(({ organisation_id }) => String(organisation_id) === link.subjectId);
        return target ? { row, target } : [];
      });
    return { link, asked };
  }

  app.get(page, (c) => {
    const isFirst = !links(world).find(`organisation/${c.req.param("token")}`)?.openedAt;
    const { asked, link } = askedOf(c);
    if (isFirst)
      for (const { row, target } of asked) changeTarget(world, row, target, {}, "opened", { contact: link.person });
    const forms = asked.map(
      ({ row, target }) =>
        html`<form method="post" enctype="multipart/form-data">
          <h2>${row.title} <small>${statusOf(world, target).replaceAll("_", " ")}</small></h2>
          <p>${row.details}</p>
          ${target.reason && html`<p class="card bad">${target.reason}</p>`}
          ${target.files.map(({ name }) => html`<p>${name}</p>`)}
          <input type="hidden" name="request" value="${row.id}" />
          <label>File <input type="file" name="file" required /></label>
          <label>It expires on <input type="date" name="expires_on" /></label>
          <button>Send the file</button>
        </form>`,
    );
    return c.html(outsidePage("Files for the event", forms.length ? forms : html`<p>Nothing is asked of you.</p>`));
  });

  app.post(page, async (c) => {
    const { link, asked } = askedOf(c);
    const { request, expires_on } = await c.req.parseBody();
    const mine = asked.find(({ row }) => row.id === request);
    if (!mine) throw new Refusal(404, "This isn't asked for any more");
    await takeFile(mine.row, mine.target, await fileIn(c), String(expires_on || "") || null, { contact: link.person });
    return c.redirect(c.req.path, 303);
  });
}
