import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen } from "@/test/screen";
import { World } from "../../../../local-api/world.ts";

test("saving a draft leaves alone what a colleague has changed in it since", async () => {
  const world = new World();
  const draft = world.events.change("103", { flagDraft: true })!;
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await screen.findByDisplayValue(draft.displayName);
  const venue = { ...draft.venue!, displayName: "The Old Chapel" };
  world.events.change("103", { venue, eventType: { festival: true } });

  for (const name of ["Cellar jazz", "Cellar jazz, late"]) {
    await fill({ "Event Name": name });
    await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
    await expect.poll(() => world.events.find("103")).toMatchObject({ displayName: name, venue });
  }
  expect(world.events.find("103")!.eventType).toEqual({ festival: true });
});
