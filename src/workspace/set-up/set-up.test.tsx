/*
 * Plays through the set-up of an event on rendered screens that talk to a local API. The tests
 * press what a person would and then check the page, the address or the data that the server
 * holds. A colleague is a second signed-in client on the same world, and failNext lets a matching
 * request fail. Such a refusal or rival save has to be in place before the press that is meant to
 * meet it.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { shownToasts } from "@/kit/popups/toast";
import { openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { joinTeam } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

test("an event's first set-up: goals, role, a file, a copy of the last edition, and its end", async () => {
  const { user, world } = await openScreen("/event/105/management");
  await screen.findByRole("heading", { level: 1, name: "Start with Orin" });
  await user.click(await screen.findByRole("checkbox", { name: /^Travel and stays/ }));
  await user.click(screen.getByRole("radio", { name: "Site and traders" }));
  const file = new File(["Load-in from 8"], "site-plan.txt");
  await user.upload(document.querySelector<HTMLInputElement>("input[type=file]")!, file);
  await screen.findByText("site-plan.txt");
  await screen.findByRole("button", { name: "Connect a mailbox" });

  await press("See what will be copied");
  const dialog = await screen.findByRole("dialog", { name: "Copy from last event" });
  // A year's Friday follows after 52 weeks, or after 53.
  await within(dialog).findByText(/^Dates move (364|371) days later, to match this event\.$/);
  // The button has this name only while all the parts that can be copied are ticked. One tick
  // after it leaves exactly one part, which the next button's (1) confirms.
  await press("Untick everything");
  await user.click(within(dialog).getByRole("checkbox", { name: "Stages" }));
  await press("Copy the ticked parts (1)");
  await within(dialog).findByText("Copying the setup");
  // The world's clock jumps 5 seconds, but the page learns of the end only when it next asks, in
  // real time; the wait below allows for that.
  world.clock.advance(5000);
  await within(dialog).findByText("Setup copied", undefined, { timeout: 4000 });
  // The dialog has to go first, as Finish is on the page behind it.
  await user.keyboard("{Escape}");

  await press("Finish");
  await waitFor(() => expect(location.pathname).toBe("/event/105/management/today"));
  const list = await screen.findByRole("navigation", { name: "Operations" });
  // What was unticked has left the list, and the group of one's role is open.
  expect(within(list).queryByRole("button", { name: "Travel and stays" })).toBeNull();
  await within(list).findByRole("link", { name: "Traders" });
});

test("whoever works on one event only isn't offered the brand's mailboxes", async () => {
  const world = new World();
  joinTeam(world, USERS.capitalProvider.id, "event", "105", "producer");
  await openScreen("/event/105/management", { as: USERS.capitalProvider, world });
  // Waiting for this button matters: queryByRole looks just once, so on a page that is still
  // loading the missing mailbox button would prove nothing.
  await screen.findByRole("button", { name: "Add files" });
  expect(screen.queryByRole("button", { name: "Connect a mailbox" })).toBeNull();
});

test("an end that the server refuses leaves the first set-up open", async () => {
  await openScreen("/event/105/management", {
    before: ({ failNext }) => failNext(/PUT .*workspace\/setup$/, { status: 422 }),
  });
  // This press meets the 422 and stays on the page. The refusal is used up by then, so the same
  // button succeeds below.
  await press("Skip");
  await screen.findByText("That didn't work. Try again in a minute.");
  await screen.findByRole("heading", { level: 1, name: "Start with Orin" });
  await press("Skip");
  await waitFor(() => expect(location.pathname).toBe("/event/105/management/today"));
});

test("a refused change of the event's type is told in its dialog alone, and a colleague's save doesn't block it", async () => {
  const { user, world, failNext } = await openScreen("/event/105/management");
  await press("Change");
  const dialog = await screen.findByRole("dialog");
  await user.click(await within(dialog).findByRole("checkbox", { name: "Concert" }));
  failNext(/PATCH .*events\/105\/$/, { status: 500 });
  await press("Save", dialog);
  await within(dialog).findByText("The event type wasn't saved. Try again.");
  // The dialog has told the failure already; a toast would tell it twice.
  expect(shownToasts()).toEqual([]);
  // This save lands while the dialog is open, so the next Save brings a notice instead of success.
  // Pressing it once more is enough, without ticking Concert again.
  const attributes = { displayName: "Lantern Night", version: 1 };
  await signIn(USERS.admin, world).patch("events/105/", { data: { id: "105", type: "event", attributes } });
  await press("Save", dialog);
  await within(dialog).findByText("Somebody else has changed this event");
  await press("Save", dialog);
  await screen.findByText("Event type saved");
});

test("whoever may not change the shared set-up has their own choices in the menu", async () => {
  await openScreen("/event/101/management/tasks", { as: USERS.finance });
  await press("Set up");
  const entries = (await screen.findAllByRole("menuitem")).map(({ textContent }) => textContent);
  // The whole list is compared, so an entry too many fails as well as a missing one.
  expect(entries).toEqual(["Sections", "Your role"]);
});

test("a goal that is ticked on top of a colleague's choice doesn't undo theirs", async () => {
  const { user, world } = await openScreen("/event/101/management/tasks");
  await press("Set up");
  await user.click(await screen.findByRole("menuitem", { name: "What Orin helps with" }));
  const tick = async (name: RegExp) => user.click(await screen.findByRole("checkbox", { name }));
  // The goals must be on the page before the colleague saves. Otherwise it could load their choice
  // from the start, and no conflict would come about.
  await screen.findByRole("checkbox", { name: /^Programme/ });
  const { put, get } = signIn(USERS.admin, world);
  await put("event/101/workspace/setup", { goals: ["site"] });
  await tick(/^Programme/);
  await screen.findByText("Someone else changed this first. The latest version is showing now.");
  await waitFor(() => expect(screen.getByRole<HTMLInputElement>("checkbox", { name: /^Site/ }).checked).toBe(true));
  // The first tick was lost to the conflict, so Programme is ticked again, now on top of the
  // colleague's site. The server must end up with all three goals.
  await tick(/^Programme/);
  await tick(/^People/);
  await waitFor(async () =>
    expect((await get("event/101/workspace")).data.setup.goals).toEqual(["site", "programme", "people"]),
  );
});

test("a section that a colleague takes off the team's list leaves it", async () => {
  const { world } = await openScreen("/event/101/management/tasks");
  const list = await screen.findByRole("navigation", { name: "Operations" });
  // Risks has to be seen first, or its absence later would say nothing about the colleague's save.
  await within(list).findByRole("link", { name: "Risks" });
  await signIn(USERS.admin, world).put("event/101/workspace/setup", { hide_sections: ["risks"] });
  // Nothing is pressed after the colleague's save: the open page has to catch up by itself within
  // 6 seconds.
  await waitFor(() => expect(within(list).queryByRole("link", { name: "Risks" })).toBeNull(), { timeout: 6000 });
});
