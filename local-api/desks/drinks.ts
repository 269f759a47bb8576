// A performer's party has drinks each day, as their advance allows.
import { advances } from "../artists/advances.ts";
import { eventDayAt } from "../artists/programme.ts";
import type { PassRow } from "../people/passes.ts";
import { table } from "../table.ts";
import type { EventRow, World } from "../world.ts";

export const drinksGiven = table<{
  id: string;
  passId: string;
  day: string;
  by: string;
  overrideReason: string | null;
}>();

export const drinksOn = (world: World, pass: PassRow, day: string) =>
  drinksGiven(world).all((drink) => drink.passId === pass.id && drink.day === day);

/** Null for whoever has none by their pass. */
export function drinksToday(world: World, event: EventRow, pass: PassRow) {
  const [advanceId = ""] = pass.party_person?.split("/") ?? [];
  const entitled = advances(world)
    .find(advanceId)
    ?.allowances.find(({ kind }) => kind === "drinks")?.quantity;
  if (!entitled) return null;
  const given = drinksOn(world, pass, eventDayAt(world, event)).length;
  return { left: Math.max(0, entitled - given), entitled };
}
