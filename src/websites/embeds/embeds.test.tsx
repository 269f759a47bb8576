/*
 * Tests the embed pages and their helpers, from pure checks of form values and loader addresses to
 * whole screens run against the local API's `World`. The screen tests change that world directly
 * to play a second person, or make a request fail, and then look at the page, the requests sent
 * and the stored records. Passing the same world to a later `openScreen` keeps its data between
 * screens.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { appConfig } from "@/kernel/config";
import { flatMessages } from "@/kernel/form/form-values";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { joinTeam } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { embeds } from "../../../local-api/websites/embeds/widgets.ts";
import { World } from "../../../local-api/world.ts";
import { newEmbedForm, validateEmbedWidget, type EmbedWidgetFormValues } from "./editor/embed-form";
import { DEFAULT_EMBED_LOADER_URL, pickLoaderUrl } from "./ready-made/loader-url";

/**
 * Reads the live `checked` property, which follows the control's state, unlike the HTML attribute
 * that gives its initial value.
 */
const isOn = (element: HTMLElement) => (element as HTMLInputElement).checked;
/**
 * A new form lacks just a name to be valid, so each row below shows the effect of its own
 * overrides.
 */
const valid = { ...newEmbedForm(), name: "Site" };
/**
 * Stands in for the translator and returns the bare key. Keys from another namespace keep their
 * prefix, which is why a blank name gives "common:required".
 */
const messageOf = (key: string) => key.replace(/^eventEmbeds:validation\./, "");

// Each row gives a title, the values laid over `valid`, and the flattened problems expected. A
// blank site passes but keeps its place, so the odd one after it is reported at index 1. The emoji
// row holds 1004 bytes against a limit of 1000, and the button label has 41 characters against 40.
// An empty border radius counts as no problem.
test.each<[string, Partial<EmbedWidgetFormValues>, object]>([
  ["nothing more than a name", {}, {}],
  ["a blank name", { name: " " }, { name: "common:required" }],
  ["blank and odd sites", { allowedOrigins: ["", "club.example"] }, { "allowedOrigins.1": "fullUrl" }],
  ["no address to go to", { successMode: "redirect" }, { successRedirectUrl: "redirectRequired" }],
  [
    "an address that isn't secure",
    { successMode: "redirect", successRedirectUrl: "http://club.example" },
    { successRedirectUrl: "redirectHttps" },
  ],
  ["what the other choice has left over", { successRedirectUrl: "http://club.example" }, {}],
  ["emoji, by their bytes", { successMessage: "🎉".repeat(251) }, { successMessage: "messageBytes" }],
  ["a number as text", { listingPerPage: "12" }, {}],
  ["no number", { listingPerPage: "" }, { listingPerPage: "perPageRange" }],
  ["half an event", { listingPerPage: 2.5 }, { listingPerPage: "perPageRange" }],
  [
    "the look",
    { themeConfig: { ...valid.themeConfig, text_color: "red", border_radius: "", button_label: "x".repeat(41) } },
    { "themeConfig.text_color": "hexColor", "themeConfig.button_label": "maxCharacters" },
  ],
])("checks %s", (_, values, problems) =>
  expect(flatMessages(validateEmbedWidget({ ...valid, ...values }, messageOf))).toEqual(problems),
);

// Covers the choice among candidates and the fallback to the default loader.
test("a loader is taken only from the base's own secure origin", () => {
  const base = "https://www.kestrune.example";
  // The empty entry is filtered out and the http one fails on its protocol. "/b.js" resolves
  // against the base, so it takes on the base's https origin and wins.
  expect(pickLoaderUrl(["", `http://www.kestrune.example/a.js`, "/b.js"], base)).toBe(`${base}/b.js`);
  expect(pickLoaderUrl(["https://elsewhere.example/a.js"], base)).toBe(DEFAULT_EMBED_LOADER_URL);
  expect(DEFAULT_EMBED_LOADER_URL).toBe(`${new URL(appConfig.API_CONSUMER).origin}/resources/js/event-embed.js`);
});

// Guards the partial save: sending the whole form would overwrite a colleague's change with the
// older values this page had loaded.
test("a save sends only what was changed, so an embed that a colleague has switched off stays off", async () => {
  const { world, sent, user } = await openScreen("/brand/10/embeds/1/edit");
  await fill({ Name: "Front page" });
  // Changes the record behind the open form, which still holds the embed as switched on.
  embeds(world).change("1", { enabled: false });
  await press("Save changes");
  await screen.findByText("Embed saved");
  expect(sent("PUT /api/brands/10/embed-widgets/1")).toEqual([{ name: "Front page" }]);
  expect(embeds(world).find("1")).toMatchObject({ name: "Front page", enabled: false });
  // The switch must also catch up with the stored value after the save, which takes a refetch and
  // hence the wait.
  await waitFor(() => expect(isOn(screen.getByLabelText("Turn this embed on or off"))).toBe(false));

  // The same rule holds inside the theme. The colleague's colour and the new label must both
  // remain, and the exact match also shows that the defaults the form fills in weren't stored.
  await user.click(screen.getByRole("tab", { name: "Appearance" }));
  await fill({ "Buy button": "Get in" });
  embeds(world).change("1", { theme_config: { primary_color: "#ff0000" } });
  await press("Save changes");
  await waitFor(() =>
    expect(embeds(world).find("1")!.theme_config).toEqual({ primary_color: "#ff0000", button_label: "Get in" }),
  );
});

// Both people start from the same stored list and each adds a site. The save has to merge the two
// additions instead of replacing the list, and this user's site comes first in the result.
test("two who each restrict one embed to a site of theirs can both sell there", async () => {
  const { world } = await openScreen("/brand/10/embeds/1/edit/security");
  await press("Only allow my sites");
  await fill({ "Website address": "https://mine.example" });
  embeds(world).change("1", { allowed_origins: ["https://theirs.example"] });
  await press("Save changes");
  await screen.findByText("Embed saved");
  expect(embeds(world).find("1")!.allowed_origins).toEqual(["https://mine.example", "https://theirs.example"]);
});

test("switching an embed in the list tells when it failed, and leaves it as it was", async () => {
  const { user, failNext, sent } = await openScreen("/brand/10/embeds");
  // A function rather than a stored element, so every use finds the row and its switch as they are
  // rendered at that moment.
  const ownSwitch = () => within(screen.getByRole("row", { name: /Website checkout/ })).getByRole("switch");
  await screen.findByText("Website checkout");
  // Fails a single request, so the second click below goes through.
  failNext("POST /api/brands/10/embed-widgets/1/disable", { status: 400, message: "Not now" });
  await user.click(ownSwitch());
  await screen.findByText("Not now");
  expect(isOn(ownSwitch())).toBe(true);
  await user.click(ownSwitch());
  await screen.findByText("Embed turned off");
  await user.click(ownSwitch());
  await screen.findByText("Embed turned on");
  // Switching off uses the separate disable request, so the one PUT here comes from switching on
  // again, and it carries nothing but `enabled`.
  expect(sent("PUT /api/brands/10/embed-widgets/1")).toEqual([{ enabled: true }]);
});

test("whoever takes the code of an unpublished event learns that it sells nothing yet", async () => {
  const notice = /^This event isn't published yet/;
  const { world } = await openScreen("/event/101/embeds");
  // Waiting for the snippet first gives the absence check below its meaning; before the card has
  // loaded, the notice would be missing anyway.
  await screen.findByRole("button", { name: "Copy snippet" });
  expect(screen.queryByText(notice)).toBeNull();
  world.events.change("101", { status: "draft" });
  // Both places that hand out code must warn: the event's embed list and the editor's install tab.
  // The shared world carries the draft status into each new screen.
  for (const address of ["/event/101/embeds", "/event/101/embeds/2/edit/install"]) {
    await openScreen(address, { world });
    await screen.findByText(notice);
  }
});

// The second press uses the same dialog element, so the test would break if the failed attempt had
// closed or replaced it.
test("a key that couldn't be changed leaves the question open", async () => {
  const { failNext } = await openScreen("/brand/10/embeds/1/edit/security");
  await press("Advanced");
  await press("Change the key");
  const dialog = await findDialog();
  failNext("POST /api/brands/10/embed-widgets/1/rotate-key", { status: 400, message: "Not now" });
  await press("Change the key", dialog);
  await screen.findByText("Not now");
  await press("Change the key", dialog);
  await screen.findByText("The embed has a new key");
  // The dialog should leave the page only after the change has succeeded.
  await waitFor(() => expect(dialog.isConnected).toBe(false));
});

test("who manages only an event works with the embeds of that event alone", async () => {
  const world = new World();
  // The user joins event 101 and no brand, so whatever works below rests on that role alone.
  joinTeam(world, USERS.capitalProvider.id, "event", "101", "admin");
  await openScreen("/event/101/embeds/new", { world, as: USERS.capitalProvider });
  await fill({ Name: "Foyer screen" });
  await press("Create embed");
  await screen.findByText("Embed created");
  // The new embed comes last in the store. It is tied to event 101 and also carries the id of the
  // brand that owns the event.
  expect(embeds(world).all().at(-1)).toMatchObject({ name: "Foyer screen", brandId: "10", event_id: "101" });

  await openScreen("/event/101/embeds", { world, as: USERS.capitalProvider });
  await screen.findByText("Foyer screen");
  // `getByText` throws when nothing matches, so this bare call is itself an assertion.
  screen.getByText("Winter Lights microsite");
  expect(screen.queryByText("Website checkout")).toBeNull();
  const { get, put } = signIn(USERS.capitalProvider, world);
  // Goes past the screens to test the API's own rules: another embed of the brand is refused, and
  // an embed of this event can't be moved to event 102.
  expect((await get("brands/10/embed-widgets/1")).status).toBe(403);
  expect((await put("brands/10/embed-widgets/2", { event_id: "102" })).fields).toHaveProperty("event_id");
});
