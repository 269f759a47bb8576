/*
 * Turns packages and the needs of one act into needs of other acts. Both ways look up the
 * receiving act first, take its place from actOf and enter new needs on lines of the event. They
 * add to what is there and don't look for equal needs, so doing either again adds the quantities
 * again.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { addCollection, enter } from "../../workspace/collection.ts";
import type { UserRow } from "../../world.ts";
import { artists } from "../artists.ts";
import { isCount } from "./lines.ts";
import { HIRE_NEED, hireLines, hireNeeds, hirePackages, needsOf, newNeed, packageFields } from "./records.ts";
import { placeOf } from "./rider-items.ts";
import { lineFor } from "./riders.ts";

/** Items that several acts need alike, and those of one act for another. */
export function addHirePackageRoutes(api: Api): void {
  const { app, world } = api;

  // Refuses an act that is unknown or belongs to another event. What it returns is spread into
  // each new need and ties it to the act.
  const actOf = (eventId: string, id: unknown) => {
    const act = artists(world).find(String(id));
    if (act?.eventId !== eventId) throw new Refusal(404, "This act isn't booked any more");
    return placeOf(world, { eventId, talent_booking_id: Number(act.id) });
  };

  const packages = addCollection(api, {
    path: "hire-lists/packages",
    kind: "hire_package",
    table: hirePackages,
    fields: packageFields,
    only: ["create", "change", "remove"],
    // One message covers all items: there must be at least one, each with a name and a whole
    // number above 0.
    check: ({ name, items }) => ({
      name: !name.trim() && "Required",
      items:
        (!items.length || items.some((item) => !item.name.trim() || !isCount(item.quantity))) &&
        "Enter the items and how many of each",
    }),
  });
  packages.addAction("apply", ({ eventId, items }, { sent, user }) => {
    // Takes a single id or a list of them. All acts are looked up before the first need is
    // entered, so one that is gone stops the whole action with nothing written.
    const acts = [sent.booking_ids].flat().map((id) => actOf(eventId, id));
    for (const { list, name, quantity } of items) {
      // The line is looked up once per item and shared by the acts: 2 items for 3 acts make 6
      // needs on 2 lines, each with the item's full quantity.
      const line_id = Number(lineFor(world, eventId, list, name).id);
      for (const act of acts) enter(world, HIRE_NEED, hireNeeds, newNeed({ ...act, eventId, line_id, quantity }), user);
    }
  });

  function copyAct(eventId: string, sent: { list: string; from_id: number; to_id: number }, user: UserRow) {
    const { list, from_id, to_id } = sent;
    if (from_id === to_id) throw new Refusal(422, "Choose two acts");
    const place = actOf(eventId, to_id);
    // Collected in full before anything is entered. Needs on removed lines are left behind, and an
    // act without needs on this list gives a count of 0.
    const needs = hireLines(world)
      .all((line) => line.eventId === eventId && line.list === list && !line.removed)
      .flatMap((line) => needsOf(world, line))
      .filter((need) => need.talent_booking_id === from_id);
    for (const { line_id, quantity, shared, dressing_room } of needs) {
      // The place is that of the receiving act; the days and stage of the act copied from aren't
      // carried over.
      const need = newNeed({ ...place, eventId, line_id, quantity, shared, dressing_room });
      enter(world, HIRE_NEED, hireNeeds, need, user);
    }
    return { copied: needs.length };
  }

  app.post("/api/event/:eventId/hire-lists/copy-act", async (c) => {
    const { id } = eventFor(c, "event.edit");
    const sent = await readAttributes<Parameters<typeof copyAct>[1]>(c);
    const user = userFor(c, "signedIn");
    // Copying twice would double the needs, so a repeat of the same request must not run it again.
    return c.json({ data: oncePerRequestKey(c, world, () => copyAct(id, sent, user), sent) });
  });
}
