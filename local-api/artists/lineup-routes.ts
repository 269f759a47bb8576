/*
 * Serves an event's working line-up to the team and takes it from draft to public and back. Edits
 * go through entryFor, which refuses a subject that has left the programme, and save, which
 * changes its row or makes the first one. Publishing takes two calls: the review hands out a
 * sequence and a fingerprint, and the publish must send both back unchanged. Publish and withdraw
 * each add a row to the publications through record, and the last of those rows decides whether
 * anything is live.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { nameOf } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import { groupBy } from "../rows.ts";
import { toApiTime } from "../times.ts";
import { amend, enter } from "../workspace/collection.ts";
import { addTile } from "../workspace/tiles.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import {
  announcedBy,
  countsOf,
  draftOf,
  entryChanges,
  fingerprintOf,
  lineupEntries,
  lineupEntryFields,
  lineupPublications,
  publicationsOf,
  publishedEntries,
  setChanges,
  workingLineup,
} from "./lineup.ts";

const ENTRY = "lineup_entry";

type Settings = Partial<Omit<typeof lineupEntryFields, "subject_kind" | "subject_id">>;
type Sent = Settings & { expected_version?: number };

/** What the team may set; the rest of a body is left alone. */
const settingsIn = (sent: Settings): Settings =>
  Object.fromEntries(
    Object.entries(sent).filter(([name]) => ["is_public", "is_headline", "announce_at", "bio", "links"].includes(name)),
  );

export function addLineupRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/lineup";

  const entriesOf = (event: EventRow) =>
    workingLineup(world, event).map(({ row, name, sets }) => {
      const { subject_kind, subject_id } = row;
      // A subject that nobody has decided about has a made-up row without id and eventId, so empty
      // ones are spread in first to be taken out again. Outside, an entry is known by its key.
      const { id: _id, eventId: _eventId, ...settings } = { id: "", eventId: "", ...row };
      return { ...settings, key: `${subject_kind}:${subject_id}`, name, image_url: null, sets };
    });

  // The id may be a number or text, as both give the same key: 7 and "7" make "talent_booking:7".
  function entryFor(event: EventRow, kind: string, id: string | number) {
    const entry = entriesOf(event).find(({ key }) => key === `${kind}:${id}`);
    if (!entry) throw new Refusal(404, "This is no longer on the event's programme");
    return entry;
  }

  // The id must be a number here, since it is compared strictly with the stored subject_id; routes
  // that take it from the path convert it.
  function save(event: EventRow, kind: string, id: number, settings: Settings, user?: UserRow): void {
    const [row] = lineupEntries(world).all(
      (each) => each.eventId === event.id && each.subject_kind === kind && each.subject_id === id,
    );
    if (row) return amend(world, ENTRY, row, settings, user);
    // The first row must keep what the subject has without one. If Omar takes over a published
    // talk he counts as public; were his row to start from the default false, adding a bio would
    // hide him at the next publish.
    const { is_public } = entryFor(event, kind, id);
    const fresh = { ...lineupEntryFields, eventId: event.id, subject_kind: kind, subject_id: id, is_public };
    // The settings come last, so an is_public that was sent wins over the one carried over.
    enter(world, ENTRY, lineupEntries, { ...fresh, ...settings }, user);
  }

  app.get(base, (c) => {
    const event = eventFor(c, "event.workspace");
    // This may be a withdrawal, so having a last publication doesn't mean that the line-up is
    // live.
    const last = publicationsOf(world, event.id).at(-1);
    return c.json({ data: { entries: entriesOf(event), last_publication: last ? showPublication(last) : null } });
  });

  app.post(`${base}/entries/bulk`, async (c) => {
    const event = eventFor(c, "event.edit");
    const { entries, ...sent } = await readAttributes<
      Sent & { entries: { subject_kind: string; subject_id: number }[] }
    >(c);
    const user = userFor(c, "signedIn");
    // Every entry is looked up before the first is saved, so one that has left the programme
    // refuses the whole request with nothing changed.
    const found = entries.map(({ subject_kind, subject_id }) => entryFor(event, subject_kind, subject_id));
    for (const { subject_kind, subject_id } of found) save(event, subject_kind, subject_id, settingsIn(sent), user);
    return c.json({ data: { updated: found.length } });
  });

  app.patch(`${base}/entries/:kind/:id`, async (c) => {
    const event = eventFor(c, "event.edit");
    const { kind, id } = c.req.param();
    const { expected_version, ...sent } = await readAttributes<Sent>(c);
    const entry = entryFor(event, kind, id);
    // An entry without a row has version 0, so neither that nor a missing version is compared. The
    // refusal carries the entry as it is now.
    if (expected_version && expected_version !== entry.version)
      throw new Refusal(409, "Somebody else has changed this", { data: entry, beside: { error: "version_conflict" } });
    const isUnsafe = Object.values(sent.links ?? {}).some((address) => !/^https?:\/\//i.test(address));
    refuseFields({ links: isUnsafe && "Must be web addresses" });
    const settings = settingsIn(sent);
    // A text of the team's own settles what was drafted.
    const isSettled = !!sent.bio && entry.bio_draft_status === "ready";
    // Only a draft that is ready is cleared. An empty bio leaves it standing, and one that is
    // still queued will arrive later all the same.
    const draft = isSettled ? { bio_draft: null, bio_draft_status: "none" } : {};
    save(event, kind, Number(id), { ...settings, ...draft }, userFor(c, "signedIn"));
    // Looked up again, since entry was built before the save.
    return c.json({ data: entryFor(event, kind, id) });
  });

  // Orin reads the act's page, which takes a while.
  app.post(`${base}/entries/talent_booking/:id/bio-draft`, async (c) => {
    const event = eventFor(c, "event.edit");
    const id = Number(c.req.param("id"));
    const { source_url = "" } = await readAttributes<{ source_url?: string }>(c);
    refuseFields({ source_url: !/^https?:\/\//i.test(source_url) && "Must be a web address" });
    const { name, sets } = entryFor(event, "talent_booking", id);
    save(event, "talent_booking", id, { bio_draft_status: "queued" }, userFor(c, "signedIn"));
    // An act's sets are in order of their start, so this is its first. With no set, or an empty
    // stage name, the sentence leaves the stage out.
    const where = sets[0]?.stage_name;
    // The name and the stage were read when the draft was asked for, so a change to them in these
    // 20 seconds doesn't reach the text.
    world.clock.after(20 * SECOND, () =>
      save(event, "talent_booking", id, {
        bio_draft: `${name} play ${event.displayName}${where ? `, on the ${where} stage` : ""}. More at ${new URL(source_url).host}.`,
        bio_draft_status: "ready",
      }),
    );
    return c.json({ data: entryFor(event, "talent_booking", id) }, 202);
  });

  /** The state that a publish is checked against. */
  const stateOf = (event: EventRow) => ({
    latest_sequence: publicationsOf(world, event.id).length,
    fingerprint: fingerprintOf(draftOf(world, event)),
  });

  app.get(`${base}/review`, (c) => {
    const event = eventFor(c, "event.workspace");
    const published = publishedEntries(world, event.id);
    const draft = draftOf(world, event);
    // With nothing live, every public entry counts as shown. Unlike the answer to a publish, this
    // also covers acts that are still to be announced, as only the team reads it.
    const entries = entryChanges(published ?? [], draft);
    return c.json({
      data: {
        ...stateOf(event),
        is_live: !!published,
        ...countsOf(draft),
        changes: { has_changes: entries.length > 0, entries, ...setChanges(published ?? [], draft) },
      },
    });
  });

  // The given values are spread last and so replace the defaults. A withdrawal passes no entries
  // and is stored with an empty list.
  const record = (event: EventRow, user: UserRow, values: object) => {
    const by = { published_at: toApiTime(world.now()), published_by: nameOf(user), source: "team" };
    const none = { action: "published", performer_count: 0, set_count: 0, counts: {}, entries: [] };
    return enter(
      world,
      "lineup_publication",
      lineupPublications,
      { ...none, ...by, eventId: event.id, ...values },
      user,
    );
  };

  app.post(`${base}/publish`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ sequence: number; fingerprint: string }>(c);
    function publish() {
      const { latest_sequence, fingerprint } = stateOf(event);
      // Both are needed: the fingerprint notices an edit to the draft, the sequence a publish or
      // withdrawal that left the draft as it was.
      if (sent.sequence !== latest_sequence || sent.fingerprint !== fingerprint)
        throw new Refusal(409, "The lineup has changed since it was reviewed", { code: "lineup_changed" });
      const draft = draftOf(world, event);
      if (!draft.length) throw new Refusal(422, "There is nothing to publish", { code: "nothing_to_publish" });
      // Skips withdrawals, while publishedEntries below gives null after one. Publishing the same
      // five acts again after a withdrawal thus counts { shown: 5 } but tells ticket holders of no
      // change. It must be read before record adds the new row.
      const before = publicationsOf(world, event.id).findLast(({ action }) => action === "published");
      const now = world.now();
      const all = entryChanges(publishedEntries(world, event.id) ?? [], draft);
      const counts = Object.fromEntries(
        [...groupBy(all, ({ change }) => change)].map(([kind, rows]) => [kind, rows.length]),
      );
      // Ticket holders are told of these, so they name nobody who is still to be announced.
      const changes = setChanges(announcedBy(now, before?.entries ?? []), announcedBy(now, draft));
      record(event, user, { ...countsOf(draft), counts, entries: draft });
      return { changes: { is_first_publish: !before, ...changes } };
    }
    return c.json({ data: oncePerRequestKey(c, world, publish, sent) });
  });

  app.post(`${base}/withdraw`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    function withdraw() {
      const entries = publishedEntries(world, event.id);
      // Withdrawing when nothing is live adds no row and gives the same answer.
      if (entries)
        record(event, user, { action: "withdrawn", ...countsOf(entries), counts: { hidden: entries.length } });
      return { is_live: false };
    }
    return c.json({ data: oncePerRequestKey(c, world, withdraw) });
  });

  app.get(`${base}/publications`, (c: Context) => {
    const event = eventFor(c, "event.workspace");
    return c.json({ data: publicationsOf(world, event.id).toReversed().map(showPublication) });
  });

  // Counts the acts and sessions in the draft, whether or not they have been published; an unknown
  // event gives 0.
  addTile("lineup", (_: World, eventId) => {
    const event = world.events.find(eventId);
    return { count: event ? draftOf(world, event).length : 0 };
  });
}

/**
 * Leaves out the full copy of the entries. The routes call this only when they answer a request,
 * by which time the constant is set, though it stands below them.
 */
const showPublication = ({ entries: _entries, ...row }: ReturnType<typeof publicationsOf>[number]) => row;
