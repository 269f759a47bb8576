/*
 * Checks two rules about time and state: a new link outlasts the organisation's page, and an
 * archived organisation has nothing left to do. Each test makes its own World, so changes don't
 * leak between them.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { closingTimeOf } from "../../portals/organisation/opened.ts";
import { toApiTime } from "../../times.ts";
import { World } from "../../world.ts";
import { organisations } from "../organisations.ts";
import { newLinkTo } from "./page-link.ts";
import { stillNeededFrom } from "./routes.ts";

test("a link that is made months before the event works until its page closes", () => {
  const world = new World();
  // Puts the end 200 days ahead, so a lifetime counted from today instead of from the event would
  // show up.
  world.events.change("101", { endDate: toApiTime(+world.now() + 200 * DAY) });
  const team = organisations(world).find("5")!;
  expect(+newLinkTo(world, team).endsAt!).toBeGreaterThan(+closingTimeOf(world, team)!);
});

test("an organisation that was refused owes nothing", () => {
  const world = new World();
  const team = organisations(world).find("5")!;
  // Shows that this organisation does owe something, without which the next line would prove
  // nothing.
  expect(stillNeededFrom(world, team)).not.toEqual([]);
  expect(stillNeededFrom(world, { ...team, archived: true })).toEqual([]);
});
