/*
 * Runs the recap through real screens against a local server world. One test follows a link from
 * its creation to its deletion, the other checks what two roles get to see. Each test builds its
 * own world and reuses it for every screen, so what one user does is there for the next.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../../local-api/seed.ts";
import { signIn } from "../../../../local-api/test-client.ts";
import { World } from "../../../../local-api/world.ts";

/**
 * The first request is made only for its effect on the world, and its answer is dropped. The clock
 * moves on after it, so the order of the two steps matters. The tests then expect figures on the
 * screen.
 */
async function worldWithRecap(eventId: string) {
  const world = new World();
  await signIn(USERS.owner, world).get(`events/${eventId}/recap`);
  world.clock.advance(5000);
  return world;
}

test("a link opens the recap signed out and without its money; once deleted it shows no figures", async () => {
  const world = await worldWithRecap("108");
  await openScreen("/event/108/recap", { world });
  await screen.findByText("After discounts and refunds");
  await press("Create link");
  await press("Create link", await findDialog());
  const { pathname } = await screen.findByRole<HTMLAnchorElement>("link", { name: /\/recap\// });

  await openScreen(pathname, { world, as: "visitor" });
  await screen.findByText("4,434");
  // The figures have to be found first. On a page that is still loading, this check would pass
  // without proving anything.
  expect(document.body.textContent).not.toContain("£");

  const { user } = await openScreen("/event/108/recap", { world });
  expect(document.querySelector("meta[name=referrer]")).toBeNull();
  await screen.findByRole("link", { name: /\/recap\// });
  await user.click(screen.getAllByRole("button", { name: /actions/i }).at(-1)!);
  await user.click(await screen.findByRole("menuitem", { name: "Delete link" }));
  // Somebody else is quicker.
  const api = signIn(USERS.owner, world);
  // The link goes while the confirmation is already open, so the screen's own request finds
  // nothing to delete. It must still report success.
  await api.delete(`events/108/recap-links/${(await api.get("events/108/recap-links")).data.links[0].id}`);
  await press("Delete link", await findDialog());
  await screen.findByText("Link deleted");
  await screen.findByText(/^No links yet/);

  await openScreen(pathname, { world, as: "visitor" });
  await screen.findByText("This link doesn't work any more");
  expect(screen.queryByText("4,434")).toBeNull();
});

test("stats reads the recap without its links, and a producer is told that it isn't for their role", async () => {
  const world = await worldWithRecap("107");
  await openScreen("/event/107/recap", { world, as: USERS.stats });
  await screen.findByText("162");
  await waitFor(() => expect(document.title).toContain("Event recap - Harvest Supper"));
  // The report is on the screen by now, so the missing card is due to the role and not to loading.
  expect(screen.queryByText("Share the recap")).toBeNull();

  await openScreen("/event/107/recap", { world, as: USERS.producer });
  await screen.findByText(/Your role on this event does not include the recap/);
});
