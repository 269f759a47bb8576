/*
 * Keeps the entry passes of an event, which belong to named holders and are counted at the door
 * without an order. A pass points to a pass type of the same event, and the type's limit on uses
 * applies where the pass sets none. The routes create passes for many recipients at once and mail
 * them, while scanPass reads the same two tables and writes to the event's scan list. Uses are
 * counted from that list, so no counter is kept on the pass.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { eventFor } from "../../rights.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Person, Scan } from "../../sales/records.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { countProblem } from "../checks.ts";
import { isPerson, readPeople, seededPeople } from "./holders.ts";

interface TypeRow {
  id: string;
  eventId: string;
  name: string;
  description: string;
  type: string;
  /**
   * Null sets no limit, which leaves its passes unlimited unless they carry a number of their own.
   */
  maxUsesPerEvent: number | null;
}

interface PassRow extends Person {
  id: string;
  eventId: string;
  entrypassTypeId: string;
  issuedByNotes: string;
  /**
   * Null leaves the limit to the pass type; a number here wins over the type's, be it higher or
   * lower.
   */
  maxUsesPerEvent: number | null;
  sentAt?: string;
}

const passTypes = table<TypeRow>(() => [
  {
    id: "1",
    eventId: "101",
    name: "Lantern Circle",
    description: "Friends of the hall",
    type: "member",
    maxUsesPerEvent: null,
  },
  { id: "2", eventId: "101", name: "Winter season", description: "", type: "season", maxUsesPerEvent: 2 },
]);

/**
 * Defaults for what the organiser decides about a pass, used both for issuing and as the fields
 * that can be changed later.
 */
const TERMS = { entrypassTypeId: "", issuedByNotes: "", maxUsesPerEvent: null };

/**
 * Places 0, 3, 6 and so on get type 2, so passes 1, 4 and 7 let their holders in twice while
 * passes 2 and 3 have no limit. The first six count as sent.
 */
export const entryPasses = table<PassRow>((world) =>
  seededPeople(9, 40).map((holder, place) => ({
    ...holder,
    ...TERMS,
    id: String(place + 1),
    eventId: "101",
    entrypassTypeId: place % 3 ? "1" : "2",
    ...(place < 6 && { sentAt: world.startedAt.toISOString() }),
  })),
);

/** Lets its holder in, each time, unless the pass or its type says how often. */
export function scanPass(world: World, event: EventRow, pass: PassRow, read: Omit<Scan, "at" | "refusal">): Scan {
  const { scans } = salesOf(world, event.id);
  const most = pass.maxUsesPerEvent ?? passTypes(world).find(pass.entrypassTypeId)?.maxUsesPerEvent ?? Infinity;
  // Counted before the new scan is pushed, and without refused ones. With a limit of 2, the third
  // scan finds 2 uses and is refused; a fourth still finds 2.
  const uses = scans.filter(({ code, refusal }) => code === pass.id && !refusal).length;
  const scan: Scan = { ...read, at: world.now().getTime() };
  // A pass for another event gets this reason even if it is used up as well.
  if (pass.eventId !== event.id) scan.refusal = "wrong_event";
  else if (uses >= most) scan.refusal = "already_checked_in";
  // Refused scans are recorded too, with their reason.
  scans.push(scan);
  return scan;
}

export function addEntryPassRoutes(api: Api): void {
  const { app, world } = api;
  const usesProblem = (uses: number | null) => uses !== null && countProblem(uses, 1);
  // An unknown type yields undefined, which differs from the event's id too, so one comparison
  // catches both a missing type and one of another event.
  const termsProblems = (pass: Omit<PassRow, "id" | keyof Person>) => ({
    entrypassTypeId: passTypes(world).find(pass.entrypassTypeId)?.eventId !== pass.eventId && "Choose a pass type",
    maxUsesPerEvent: usesProblem(pass.maxUsesPerEvent),
  });
  // Hands back the time instead of writing it to the pass; send-all merges it into the row itself.
  function send({ id, email, eventId, entrypassTypeId }: PassRow) {
    const subject = `Your pass for ${world.events.find(eventId)?.displayName}`;
    sendMessage(world, { to: email, subject, text: `${passTypes(world).find(entrypassTypeId)?.name}: ${id}` });
    return { sentAt: world.now().toISOString() };
  }

  addResource(api, {
    path: "event/:eventId/entrypass-types",
    table: passTypes,
    may: "event.manage",
    type: "entrypass_type",
    fields: { name: "", description: "", type: "member", maxUsesPerEvent: null },
    check: ({ name, type, maxUsesPerEvent }) => ({
      name: !name.trim() && "Required",
      type: !["member", "season"].includes(type) && "Choose a type",
      maxUsesPerEvent: usesProblem(maxUsesPerEvent),
    }),
    // A pass without its type would lose the type's limit: scanPass would fall through to
    // Infinity.
    onRemove({ id }) {
      if (entryPasses(world).all(({ entrypassTypeId }) => entrypassTypeId === id).length)
        throw new Refusal(422, "This type still has passes. Delete them or give them another type first.");
    },
    arrange: (rows) => rows,
  });

  app.post("/api/event/:eventId/entrypasses", async (c) => {
    const eventId = eventFor(c, "event.manage").id;
    const { recipients, ...sent } = await readAttributes(c);
    // The event's id comes last, so that one in the request can't replace the event whose rights
    // were checked.
    const terms = { ...TERMS, ...sent, eventId };
    refuseFields(termsProblems(terms));
    // Passed on uncalled, so that reading the recipients and creating the passes happen only if
    // oncePerRequestKey runs it.
    const issue = () => readPeople(recipients).map((holder) => entryPasses(world).create({ ...terms, ...holder }));
    return c.json({ meta: { count: oncePerRequestKey(c, world, issue).length } }, 201);
  });

  app.post("/api/event/:eventId/entrypasses/send-all", (c) => {
    const event = eventFor(c, "event.manage");
    const passes = entryPasses(world).all(({ eventId }) => eventId === event.id);
    // Passes that were sent before are mailed again and get the new time.
    const count = oncePerRequestKey(c, world, () => passes.map((pass) => Object.assign(pass, send(pass))).length);
    return c.json({ meta: { count } });
  });

  addResource(api, {
    path: "event/:eventId/entrypasses",
    table: entryPasses,
    may: "event.manage",
    type: "entrypass",
    only: ["list", "change", "remove"],
    fields: { ...TERMS, firstName: "", lastName: "", email: "" },
    check: (pass) => ({ ...termsProblems(pass), email: !isPerson(pass) && "A pass needs a name and an email address" }),
    onWritten({ before, after }) {
      // Whoever has the new address hasn't been sent the pass yet. Other changes keep the time.
      if (before && after && after.email !== before.email) after.sentAt = undefined;
    },
    search: ({ firstName, lastName, email, issuedByNotes }) => [firstName, lastName, email, issuedByNotes],
  }).addAction("send", send);
}
