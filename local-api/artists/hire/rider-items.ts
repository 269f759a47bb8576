// What acts ask for in their riders, as their advances have it.
import type { World } from "../../world.ts";
import { fieldsOf, performanceOf, setsOf, type AdvanceRow } from "../advances.ts";
import type { ArtistRow } from "../artists.ts";
import { factsIn } from "../paper-reader.ts";
import { eventDayOf } from "../programme.ts";

export interface RiderItem {
  advance_id: number;
  section_key: string;
  field: string;
  /** As the rider names it. */
  item: string;
  quantity: number;
}

const LISTS: Record<string, string> = { technical: "backline", hospitality: "hospitality" };

const CATEGORIES: [RegExp, string][] = [
  [/micro|monitor|\bDI\b|\bPA\b/i, "Sound"],
  [/amplifier|drum|piano|keyboard|mixer|player|guitar/i, "Instruments"],
  [/riser|platform/i, "Staging"],
  [/towel|mirror|iron/i, "Dressing room"],
  [/water|meal|beer|drink|fruit|tea|coffee/i, "Food and drink"],
];

/** Where and on which day an act needs its things: at the first of its sets. */
export function placeOf(
  world: World,
  act: Pick<AdvanceRow, "eventId" | "talent_booking_id">,
  sets = setsOf(world, act),
  booking?: ArtistRow,
) {
  const at = performanceOf(world, act, sets, booking);
  const day = at.length > 10 ? eventDayOf(world, act.eventId, at) : at;
  return {
    talent_booking_id: act.talent_booking_id,
    stage_id: sets[0]?.venue_id ?? null,
    days: day ? [day] : [],
  };
}

/** Each item, with its place in the lists and the need that it makes. */
export function riderItems(world: World, advance: AdvanceRow) {
  const place = placeOf(world, advance);
  return advance.sections
    .filter(({ section_key, skipped }) => section_key in LISTS && !skipped)
    .flatMap((section) =>
      Object.entries(fieldsOf(world, advance, section)).flatMap(([field, text]) =>
        factsIn(text).flatMap(({ entity_type, entity_value }) => {
          const { item, quantity } = entity_value as { item?: string; quantity?: number };
          if (entity_type !== "requirement" || !item || !quantity) return [];
          const { section_key } = section;
          const rider: RiderItem = { advance_id: Number(advance.id), section_key, field, item, quantity };
          return {
            list: LISTS[section_key]!,
            name: item,
            category: CATEGORIES.find(([words]) => words.test(item))?.[1] ?? null,
            need: { ...place, quantity, rider },
          };
        }),
      ),
    );
}
