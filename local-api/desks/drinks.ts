// A performer's party has drinks each day, as their advance allows.
import { advanceOfHolder } from "../artists/advances.ts";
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

/** Null for whoever has none by their pass; without figures where their act has no limit. */
export function drinksToday(world: World, event: EventRow, pass: PassRow) {
  const allowance = advanceOfHolder(world, pass)?.allowances.find(({ kind }) => kind === "drinks");
  const entitled = allowance ? allowance.quantity : 0;
  if (entitled === 0) return null;
  const given = drinksOn(world, pass, eventDayAt(world, event)).length;
  return { left: entitled && Math.max(0, entitled - given), entitled };
}
