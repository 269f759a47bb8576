/*
 * Opens whole pages of an event's workspace and checks what a user of a given role finds there:
 * the section list, redirects, refusals, and recovery from failed reads. Each test gets its page
 * from `openScreen`, whose options choose the user and arm failing requests through `before`.
 * Pages fill in asynchronously, so the tests await something that proves a page has loaded before
 * they read the address or assert that something is absent.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";

const sections = () => screen.findByRole("navigation", { name: "Operations" });

test("the section list stays while its sections change", async () => {
  const { user } = await openScreen("/event/101/management/stages");
  // The element is kept for the whole test. Were the list built anew on navigation, this one would
  // be left detached, and its Volunteers link would never become the current page.
  const list = await sections();
  await user.click(await within(list).findByRole("button", { name: "People and passes" }));
  await user.click(within(list).getByRole("link", { name: "Volunteers" }));
  await screen.findByRole("heading", { level: 1, name: "Volunteers" });
  expect(within(list).getByRole("link", { name: "Volunteers" }).getAttribute("aria-current")).toBe("page");
});

test("another event opens at the same section", async () => {
  const { user } = await openScreen("/event/108/management/stages");
  await screen.findByText("Lakeside");
  await user.keyboard("{Control>}k{/Control}");
  await user.type(await screen.findByRole("combobox"), "Opening Night");
  await user.keyboard("{Enter}");
  // `location` is read without waiting, so the stage of event 101 has to be on screen first.
  await screen.findByText("Main Hall");
  expect(location.pathname).toBe("/event/101/management/stages");
});

test("an older address leads on", async () => {
  await openScreen("/event/101/management/films?x=1");
  await sections();
  expect(location.pathname + location.search).toBe("/event/101/management/applications?x=1");
});

test.each(["", "/elsewhere"])("the address management%s leads to the first section", async (slug) => {
  await openScreen(`/event/101/management${slug}`);
  const [first] = within(await sections()).getAllByRole("link");
  expect(first?.getAttribute("aria-current")).toBe("page");
});

test.each([false, true])("door staff have no part in the workspace (named fields only: %s)", async (sendsNamedOnly) => {
  await openScreen("/event/101/management/stages", { as: USERS.doorStaff, sendsNamedOnly });
  // The refusal is awaited first because `queryByRole` doesn't wait: on a page still loading it
  // would find no list either, and prove nothing.
  await screen.findByRole("heading", { name: /^permission denied$/i });
  expect(screen.queryByRole("navigation", { name: "Operations" })).toBeNull();
});

test("a show caller comes to the running show, whatever address of the workspace they open", async () => {
  await openScreen("/event/101/management", { as: USERS.showCaller });
  await screen.findByRole("heading", { level: 1, name: "Now and next" });
  expect(screen.queryByRole("navigation", { name: "Operations" })).toBeNull();
  await openScreen("/event/101/management/stages", { as: USERS.showCaller });
  await screen.findByRole("heading", { name: /^permission denied$/i });
});

test.each([false, true])(
  "finance has a part in the workspace, but doesn't change the stages (named fields only: %s)",
  async (sendsNamedOnly) => {
    await openScreen("/event/101/management/stages", { as: USERS.finance, sendsNamedOnly });
    await sections();
    await screen.findByText("Main Hall");
    expect(screen.queryByRole("button", { name: "Add stage" })).toBeNull();
  },
);

test("when the event's type didn't load, the sections stay and the rest can be asked for again", async () => {
  await openScreen("/event/101/management/stages", {
    // The pattern ends at `workspace`, so it doesn't catch longer paths below it. Only two reads
    // are made to fail, which leaves a later one to succeed after the button is pressed.
    before: ({ failNext }) => failNext(/GET \/api\/event\/101\/workspace$/, { times: 2 }),
  });
  await screen.findByText(/We couldn't load this event's type/);
  await screen.findByText("Main Hall");
  await press("Try again");
  await waitFor(() => expect(screen.queryByText(/We couldn't load this event's type/)).toBeNull());
});

test.each([
  ["artists", /GET .*programming-items/, /, 21:30$/],
  ["today", /GET .*intelligence\/assignments$/, "6 assigned to you"],
])("%s: a list that it only draws on, and that didn't load, can be asked for again", async (section, read, drawn) => {
  await openScreen(`/event/101/management/${section}`, { before: ({ failNext }) => failNext(read, { times: 2 }) });
  await screen.findByText(/^Some of this event's information didn't load/);
  await press("Try again");
  await screen.findByText(drawn);
  // The notice can outlast the list it is about, since `useUntoldFailures` looks at the query
  // cache only 300 ms after something stirs in it.
  await waitFor(() => expect(screen.queryByText(/^Some of this event's information/)).toBeNull());
});

test("one pins a section, and takes another off the team's list, which says so when it is opened", async () => {
  const { user } = await openScreen("/event/101/management/stages");
  await press("More sections");
  const dialog = await screen.findByRole("dialog", { name: "More sections" });
  await user.type(within(dialog).getByRole("searchbox"), "safety");
  await press("Pin Risks to the top of your list");
  // The search has to go first, or the dialog would still be narrowed to what matches "safety".
  await user.clear(within(dialog).getByRole("searchbox"));
  await user.click(within(dialog).getByRole("checkbox", { name: "Stages in your team’s list" }));
  await user.keyboard("{Escape}");
  const listed = within(await sections()).getAllByRole("link");
  // Text content runs a link's name and its count together, so `Tasks1` is Tasks with a count of
  // 1. Pinned sections follow the everyday ones, which puts Risks fifth.
  const everyday = ["Today", "Tasks1", "Inbox", "Documents"];
  expect(listed.slice(0, 5).map(({ textContent }) => textContent)).toEqual([...everyday, "Risks1"]);
  // Stages was taken off the list while it was open, so it is now `openedHidden` and stays listed
  // only until the user leaves it.
  await screen.findByText("This section is not in your team's list");
  await press("Add it to the list");
  await waitFor(() => expect(screen.queryByText("This section is not in your team's list")).toBeNull());
});

test("a refused change of the list is taken back", async () => {
  await openScreen("/event/101/management/stages", {
    before: ({ failNext }) => failNext(/PUT .*workspace\/me$/, { status: 403 }),
  });
  await press("More sections");
  await press("Pin Risks to the top of your list");
  await screen.findByText("Your role can't make this change. Ask an event owner or admin.");
  // `changeAtOnce` shows the pin before the server answers and puts the held overview back on the
  // 403. That the button offers to pin again proves the return.
  await screen.findByRole("button", { name: "Pin Risks to the top of your list" });
});
