/*
 * Drives the website screens as a user would, against a local `World`, and checks both what is
 * shown on screen and what the world's records or the sent requests say afterwards. `openScreen`
 * renders a path and hands back the world and the means to make a request fail, to replace its
 * answer, or to list what was sent. Two tests skip the screen or part of it and call `outcomeOf`
 * and `eventSiteMessage` directly. The clock, the language and the rollout flags are changed from
 * inside the tests, and what outlives a test is put back.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import i18next from "i18next";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { appConfig } from "@/kernel/config";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { joinTeam } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { sites } from "../../../local-api/websites/records.ts";
import { eventSiteMessage, type EventSiteLookup } from "./event-site";
import { outcomeOf } from "./site-starts";

const LIST = "/brand/10/websites";
/**
 * Leaves the dialog open with one way of starting chosen, and returns it so that later queries can
 * be kept inside it. A test must open the list first, as the button is looked for there.
 */
const newSite = async (way: string) => {
  await press("New website");
  const dialog = await findDialog();
  within(dialog).getByRole("radio", { name: way }).click();
  return dialog;
};

test("a website starts from a template, in a theme and its maker's language, also when its pages couldn't be added", async () => {
  const { failNext, world } = await openScreen(LIST);
  const dialog = await newSite("Start from a template");
  (await within(dialog).findByRole("radio", { name: "Club nights" })).click();
  await choose("Theme", "Midnight", dialog);
  await fill({ "Website name": "Foxfire" }, dialog);
  // Only the second request of `createSite` fails here. The website itself has been made by then,
  // so the screen must warn and still go on to the new website.
  failNext("/scaffold", { status: 422 });
  // The language has to change before the form is sent, because the record is expected to carry
  // "en-US". i18next is one shared instance, so the next line puts "en-GB" back even if the test
  // fails.
  await act(() => i18next.changeLanguage("en-US"));
  onTestFinished(() => void i18next.changeLanguage("en-GB"));
  await press("Create website", dialog);
  await screen.findByText(/starter content couldn’t be added/);
  await waitFor(() => expect(location.pathname).toMatch(/\/websites\/\d+$/));
  const made = sites(world).all(({ name }) => name === "Foxfire");
  expect(made).toMatchObject([{ locale: "en-US", tokens: { palette: { background: "#12131f" } } }]);
});

test("Orin builds a website while the dialog is closed, and a message leads to it", async () => {
  const { world } = await openScreen(LIST);
  const dialog = await newSite("From a short description");
  await fill({ "About your event or venue": "A hall by the water" }, dialog);
  await press("Let Orin build it", dialog);
  await screen.findByText("Orin is building your draft.");
  // Closing the dialog must not end the progress that is shown for the job, since `useNewSite`
  // renders that apart from the dialog.
  within(await findDialog())
    .getAllByRole("button", { name: "Close" })[0]!
    .click();
  // The job moves on by the world's clock, not by real time, so a minute passes at once.
  world.clock.advance(MINUTE);
  await screen.findByText("Orin has finished your draft website.");
  await press("Open");
  await waitFor(() => expect(location.pathname).toMatch(/\/websites\/\d+$/));
});

// "succeeded" counts as ready only together with a draft to open. A status that isn't known, such
// as "writing", gives no outcome, just like one still in progress.
test.each([
  ["succeeded", "7", "ready"],
  ["succeeded", null, undefined],
  ["in_progress", "7", undefined],
  ["writing", "7", undefined],
  ["failed", "7", "failed"],
])('Orin\'s work that is "%s", with the draft %s, is %s', (status, siteId, outcome) =>
  expect(outcomeOf({ id: "1", status, stage: "queued", siteId })).toBe(outcome),
);

test("when Orin gives up, the template is offered", async () => {
  const { world } = await openScreen(LIST);
  const dialog = await newSite("From my current website");
  await fill({ "Your current website’s address": "fail.example" }, dialog);
  await press("Let Orin build it", dialog);
  await screen.findByText("Orin is building your draft.");
  world.clock.advance(MINUTE);
  await screen.findByText("Orin couldn’t finish your website");
  await press("Start from a template");
  await screen.findByRole("radio", { name: "Festival" });
});

test("a website that a colleague has put online since isn't deleted as the draft that its card shows", async () => {
  const world = new World();
  const [site] = sites(world).all(({ brandId }) => brandId === "10");
  // The card has to show a draft first, so this comes before the screen opens.
  sites(world).change(site!.id, { status: "draft" });
  const { user, sent } = await openScreen(LIST, { world });
  await press(`More actions for ${site!.name}`);
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  // Changed behind the screen while the question is already open: the card still says draft, the
  // record says published. The comparison in `deleteSite` then stops the write before any DELETE
  // is sent.
  sites(world).change(site!.id, { status: "published" });
  await press("Delete", await findDialog());
  await screen.findByText(/^This has changed since/);
  expect(sent("DELETE")).toEqual([]);
});

test("whoever previews a website while pop-ups are blocked reads so, and no preview is made", async () => {
  const { user, sent } = await openScreen(LIST);
  // Browsers return null from `window.open` when they block the window. The empty list at the end
  // shows that the tab is tried before the preview is asked for.
  vi.spyOn(window, "open").mockReturnValue(null);
  await user.click((await screen.findAllByRole("button", { name: /^More actions for / }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Preview" }));
  await screen.findByText("Allow pop-ups for this site, then try again.");
  expect(sent(/preview/)).toEqual([]);
});

test("an event's website is made once, although the first answer was lost", async () => {
  const { failNext, world } = await openScreen("/event/101/site");
  // The world carries the request out, yet the screen is told that it failed. If a repeat were
  // taken for a new request, there would be two websites for the event at the end.
  failNext("POST /api/events/101/site", { status: 0, isCarriedOut: true });
  await press("Build it myself");
  await screen.findByRole("navigation", { name: "Website editor panels" });
  expect(sites(world).all(({ event_id }) => event_id === "101")).toHaveLength(1);
});

test("the editor tells of Orin's work where only the answer to the start does", async () => {
  const { world, answerWith, sent } = await openScreen("/event/101/site");
  // Makes a real website first, so that the replaced answer below has a valid record with
  // `ai_fill` added. Only the POST is replaced; reads of the website still come from the world.
  const { data: site } = await signIn(USERS.owner, world).post("events/101/site", { start: "blank" });
  answerWith("POST /api/events/101/site", { ...site, ai_fill: { status: "running" } });
  await press("Let Orin build it");
  await screen.findByRole("navigation", { name: "Website editor panels" });
  // Waits until the editor has asked for the website itself, so that the text is looked for after
  // that request has gone out and not just on the first answer.
  await waitFor(() => expect(sent(/GET .*\/sites\/\d+$/).length).toBeGreaterThan(0));
  await screen.findByText("Orin is writing the text for your website.");
});

test("somebody who manages only the event publishes its website, and reads that the event isn't published yet", async () => {
  const world = new World();
  // The membership is for event 102 alone, so publishing here must work without a role given on
  // the brand.
  joinTeam(world, USERS.artistRep.id, "event", "102", "admin");
  world.events.change("102", { status: "unpublished" });
  await openScreen("/event/102/site", { as: USERS.artistRep, world });
  await press("Publish");
  await press("Publish", await findDialog());
  await screen.findByText("Your website is live");
  await screen.findByText(/^This event isn't published yet/);
});

// `appConfig` is one object shared by the tests in this file, so a flag that is left set would
// change the ones that follow.
afterEach(() => void (appConfig.ROLLOUT_FLAGS_OFF = ""));

test("event websites that aren't there yet, or are turned off, say so", async () => {
  appConfig.ROLLOUT_FLAGS_OFF = "eventSites";
  await openScreen("/event/102/site", { world: new World() });
  await screen.findByText("Event websites are not available to you yet.");

  // A lookup that allows a website to be made; each case below overrides only what it is about.
  const lookup = { site: null, canCreate: true, eventSiteSupported: true, platformName: "Kestrune" } as EventSiteLookup;
  const site = { platformName: "Northlight" } as EventSiteLookup["site"];
  // The message is a pair of keys and values, so `[0][0]` is its first key, or undefined when
  // there is no message.
  const keyOf = (changes: Partial<EventSiteLookup>) => eventSiteMessage({ ...lookup, ...changes })?.[0][0];
  // Both the lookup and the website name a platform. The website's own, "Northlight", must win
  // over "Kestrune".
  expect(eventSiteMessage({ ...lookup, site, denyReason: "turned_off" })).toEqual([
    ["eventSite.turnedOff"],
    { platform: "Northlight" },
  ]);
  expect(keyOf({ denyReason: "other" })).toBe("eventSite.notAvailable");
  // A website that exists already stays open to its editors, even where a new one could be neither
  // made nor supported.
  expect(keyOf({ site, canCreate: false, eventSiteSupported: false })).toBeUndefined();
  expect(keyOf({ eventSiteSupported: false })).toBe("eventSite.unsupported.other");
  expect(keyOf({ canCreate: false })).toBe("eventSite.cannotCreate");
});
