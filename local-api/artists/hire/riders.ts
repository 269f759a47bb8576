// Orin keeps the backline and shopping lists up to date with the acts' riders.
import { isDeepStrictEqual } from "node:util";
import { amend, enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { whenPlayingChanges, type AdvanceRow } from "../advances.ts";
import { artists } from "../artists.ts";
import { writeDown } from "./line-view.ts";
import { HIRE_LINE, HIRE_NEED, hireLines, hireNeeds, newLine, newNeed, plainName } from "./records.ts";
import { placeOf, riderItems } from "./rider-items.ts";

/** The event's line for an item; a new one where the list has none. */
export function lineFor(world: World, eventId: string, list: string, name: string, category: string | null = null) {
  const isSame = (line: { name: string }) => plainName(line.name) === plainName(name);
  const known = hireLines(world).all((line) => line.eventId === eventId && line.list === list && !line.removed);
  const line = known.find(isSame);
  if (line) return line;
  const added = enter(world, HIRE_LINE, hireLines, newLine({ eventId, list, name, category }));
  writeDown(world, added, "added");
  return added;
}

/**
 * Adds what is new in an act's rider. Where a number has changed, or an item is gone, be it with the whole act, the team
 * decides: by then it may be ordered.
 */
export function followRider(world: World, advance: AdvanceRow): void {
  const items = artists(world).find(advance.talent_booking_id) ? riderItems(world, advance) : [];
  const known = hireNeeds(world).all(({ rider }) => rider?.advance_id === Number(advance.id));
  for (const need of known) {
    const { field, item, quantity } = need.rider!;
    const found = items.find((each) => each.need.rider.field === field && plainName(each.name) === plainName(item));
    const asked = found?.need.quantity ?? 0;
    const waiting = need.rider_change?.quantity ?? quantity;
    if (asked === waiting) continue;
    if (need.removed && found)
      amend(world, HIRE_NEED, need, { removed: false, quantity: asked, rider: found.need.rider });
    else if (!need.removed)
      amend(world, HIRE_NEED, need, { rider_change: asked === quantity ? null : { quantity: asked } });
  }
  for (const { list, name, category, need } of items) {
    const isKnown = known.some(
      ({ rider }) => rider!.field === need.rider.field && plainName(rider!.item) === plainName(name),
    );
    if (isKnown) continue;
    const line = lineFor(world, advance.eventId, list, name, category);
    enter(world, HIRE_NEED, hireNeeds, newNeed({ ...need, eventId: advance.eventId, line_id: Number(line.id) }));
  }
}

/** What an act needs is wanted where and when it plays, unless somebody has chosen another place or other days. */
whenPlayingChanges((world, act, were, user) => {
  const [was, is] = [placeOf(world, act, ...were), placeOf(world, act)];
  for (const need of hireNeeds(world).all((each) => each.talent_booking_id === act.talent_booking_id)) {
    const stage_id = need.stage_id === was.stage_id ? is.stage_id : need.stage_id;
    const days = isDeepStrictEqual(need.days, was.days) ? is.days : need.days;
    if (!isDeepStrictEqual([need.stage_id, need.days], [stage_id, days]))
      amend(world, HIRE_NEED, need, { stage_id, days }, user);
  }
});
