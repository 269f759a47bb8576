/*
 * Checks what the concierge says about dates, in a fresh world whose first matching event is
 * changed step by step. Each step builds on the one before, so their order matters.
 */
import { expect, test } from "vitest";
import { World } from "../../world.ts";
import { answerTo } from "./answers.ts";
import { widgets } from "./widgets.ts";

test("the concierge tells dates: what is on at the weekend, and when an event is", () => {
  const world = new World();
  const ask = (question: string) => answerTo(world, widgets(world).find("1")!, question);
  const [opening] = world.events.all(({ displayName }) => displayName.startsWith("Winter Lights"));
  const answer = /^Winter Lights: Opening Night: \w+ \d+ \w+ at 19:00 · Lantern Hall$/;
  expect(ask("When is Winter Lights?")).toMatch(answer);
  expect(ask("Anything this weekend?")).toMatch(/^Nothing is on this weekend\. Coming up:\n/);

  // Seven days in a row hold exactly one Saturday, whatever day the world's clock shows, so the
  // search can't come up empty.
  const days = Array.from({ length: 7 }, (_, day) => new Date(+world.now() + day * 86_400_000));
  const saturday = days
    .find((day) => day.getUTCDay() === 6)!
    .toISOString()
    .slice(0, 10);
  world.events.change(opening!.id, { startDate: `${saturday} 19:00:00`, endDate: `${saturday} 23:00:00` });
  expect(ask("Anything this weekend?")).toMatch(/^This weekend:\n• Winter Lights: Opening Night: Sat [^\n]*$/);

  world.events.change(opening!.id, { flagPostponed: true });
  expect(ask("When is Winter Lights?")).toBe("Winter Lights: Opening Night: postponed, the new date follows");
  // The event is still flagged as postponed here, so this also shows that cancellation takes
  // precedence.
  world.events.change(opening!.id, { flagCancelled: true });
  expect(ask("Is Winter Lights on?")).toBe("Winter Lights: Opening Night is cancelled.");
  // The cancelled event was listed for the weekend above, so its absence comes from the flag.
  expect(ask("What's coming up?")).not.toContain("Winter Lights");
});
