/*
 * Serves document packs and their sendings over HTTP. Two collections answer for the rows, the
 * sendings for reading alone, and the routes beside them list who can get a pack, send it, make a
 * link to share and stop a link. Sending and sharing work the people out afresh through
 * packPeople, so a request can reach only those who are at the event now. The links themselves are
 * made and stopped in pack-sends, after which tell announces the pack, as its count of people with
 * a link may have changed.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { MOST_LINK_DAYS, MOST_PARTS, MOST_PEOPLE } from "../../../src/artists/packs/pack-rules.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { announce, showRecord } from "../../workspace/changes.ts";
import { addCollection } from "../../workspace/collection.ts";
import type { UserRow } from "../../world.ts";
import { packPeople } from "./pack-people.ts";
import {
  PACK_SEND,
  packLinks,
  packSends,
  sendPack,
  sharePack,
  showLink,
  stopPackLink,
  work,
  workingLinks,
  type SendRow,
} from "./pack-sends.ts";
import { documentPacks, PACK, packFields, type PackRow } from "./packs.ts";

/**
 * Every status gets a count, also where it is 0. Three recipients of whom two are "sent" and one
 * is "skipped" give a recipient_count of 3, with sent 2, skipped 1 and 0 for the other four.
 */
function figuresOf({ recipients }: SendRow) {
  const names = ["waiting", "sending", "sent", "uncertain", "failed", "skipped"];
  const counts = names.map((name) => [name, recipients.filter(({ status }) => status === name).length]);
  return { recipient_count: recipients.length, counts: Object.fromEntries(counts) };
}

export function addPackRoutes(api: Api): void {
  const { app, world } = api;

  const sends = addCollection<SendRow>(api, {
    path: "document-pack-sends",
    kind: PACK_SEND,
    table: packSends,
    readers: "event.edit",
    only: ["read"],
    also: (_, send) => ({
      ...figuresOf(send),
      recipients: send.recipients.map(({ link_id, ...recipient }) => {
        // Somebody who was skipped has no link_id, so the lookup finds nothing and the answer
        // shows null for their link.
        const link = packLinks(world).find(link_id ?? 0);
        return { ...recipient, link: link ? showLink(world, link) : null };
      }),
    }),
  });
  sends.addAction("start", (send) => {
    // work sets up a chain of timers, and a second chain for the same sending would run beside the
    // first.
    if (send.status !== "not_started") throw new Refusal(409, "This has already been started");
    work(world, send);
    return { status: "sending" };
  });

  const packs = addCollection<PackRow>(api, {
    path: "document-packs",
    kind: PACK,
    table: documentPacks,
    readers: "event.edit",
    fields: packFields,
    // A person can hold several working links to one pack, from several sendings, so refs are
    // counted once: crew-7, crew-7 and crew-9 make 2.
    also: (_, { id, items }) => ({
      item_count: items.length,
      people_with_link: new Set(workingLinks(world, id).map(({ ref }) => ref)).size,
      sends: packSends(world)
        .all(({ pack_id }) => pack_id === Number(id))
        .map((send) => ({
          id: Number(send.id),
          pack_id: send.pack_id,
          kind: send.kind,
          status: send.status,
          created_at: send.created_at,
          finished_at: send.finished_at,
          ...figuresOf(send),
        }))
        .toReversed(),
    }),
    // The range of link_days is tested as one negated condition, so that NaN is refused too.
    check: ({ name, link_days, items }) => ({
      name: !name.trim() && "Required",
      link_days: !(link_days >= 1 && link_days <= MOST_LINK_DAYS) && `Must be from 1 to ${MOST_LINK_DAYS}`,
      items: items.length > MOST_PARTS && `Must be at most ${MOST_PARTS}`,
    }),
    // Without this the links would outlive the pack they lead to.
    onRemove({ id }, { user }) {
      for (const link of workingLinks(world, id)) stopPackLink(world, link, "", user);
    },
  });

  /** Whoever has the packs open sees who has a link now. */
  const tell = (pack: PackRow, user?: UserRow) => announce(world, PACK, { before: pack, after: pack }, user);
  const peopleOf = (pack: PackRow) => packPeople(world, pack.eventId, pack.audience);
  const at = "/api/event/:eventId/document-packs/:id";

  app.get(`${at}/people`, async (c) => {
    const pack = await packs.rowFor(c, "event.edit");
    const working = workingLinks(world, pack.id);
    const people = peopleOf(pack).map((person) => {
      // Of several working links the last one in the table is shown.
      const link = working.findLast(({ ref }) => ref === person.ref);
      return { ...person, link: link ? showLink(world, link) : null };
    });
    return c.json({ data: people });
  });

  app.post(`${at}/send`, async (c) => {
    const pack = await packs.rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ recipients?: string[]; message?: string }>(c);
    // Refs that are repeated count once, and those of people who have left the event drop out
    // below without an error. With no list at all the set is empty, which ends in "Choose who gets
    // the pack".
    const asked = new Set(sent.recipients);
    const people = peopleOf(pack).filter(({ ref }) => asked.has(ref));
    if (!pack.items.length) throw new Refusal(422, "Add at least one part before you send this pack");
    if (!people.length) throw new Refusal(422, "Choose who gets the pack");
    if (people.length > MOST_PEOPLE) throw new Refusal(422, `You can send to up to ${MOST_PEOPLE} people at a time`);
    const send = oncePerRequestKey(c, world, () => sendPack(world, pack, people, sent.message || null, user), sent);
    tell(pack, user);
    return c.json({ data: showRecord(world, user, send, PACK_SEND) }, 201);
  });

  app.post(`${at}/links`, async (c) => {
    const pack = await packs.rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ recipient?: string }>(c);
    const person = peopleOf(pack).find(({ ref }) => ref === sent.recipient);
    if (!person) throw new Refusal(404, "This person isn't at the event any more");
    // Stays undefined when a request is repeated under its key, since the callback isn't run
    // again. The answer then still holds the link, with null for its url.
    let made: ReturnType<typeof sharePack> | undefined;
    const { link } = oncePerRequestKey(c, world, () => (made = sharePack(world, pack, person, user)), sent);
    tell(pack, user);
    // The address is told once: nobody finds it in a repeated answer.
    const url = made ? new URL(made.path, c.req.header("Origin") ?? c.req.url).href : null;
    return c.json({ data: { url, link } }, 201);
  });

  app.post(`${at}/links/:link/stop`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const pack = documentPacks(world).find(c.req.param("id"));
    const link = packLinks(world).find(c.req.param("link"));
    // Both ids come from the address, so the pack has to belong to the event whose rights were
    // checked, and the link to that pack. A link that isn't found fails the last comparison as
    // well.
    if (!pack || pack.eventId !== eventId || link?.pack_id !== Number(pack.id))
      throw new Refusal(404, "This link doesn't exist any more");
    const user = userFor(c, "signedIn");
    const { reason = "" } = await readAttributes<{ reason?: string }>(c);
    stopPackLink(world, link, reason, user);
    tell(pack, user);
    return c.json({ data: showLink(world, link) });
  });
}
