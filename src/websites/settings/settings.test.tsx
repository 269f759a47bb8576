/*
 * Plays through the settings, domains and travel panels as a user would, against a local API whose
 * records live in a `World`. The tests fill fields and press buttons by their visible names, then
 * look at the world's records, at the requests sent or at the website as visitors get it. Where a
 * test depends on other people's changes or on time passing, it alters the world or advances its
 * clock directly.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { createApi } from "../../../local-api/server.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { domains, sites } from "../../../local-api/websites/records.ts";
import { recordsFor } from "../../../local-api/websites/settings/domain-security.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Requests a website as a visitor would, from an API over the same world as the screen's. The host
 * name picks the website, and ".localhost" is added to own domains too.
 */
function visitorOf(world: World) {
  const app = createApi(world);
  return (path: string, host = "lantern-hall") => app.request(`http://${host}.localhost${path}`);
}
/**
 * Looks the site up at each call, so that a `waitFor` around it sees later saves.
 */
const settingsOf = (world: World, id = "1") => sites(world).find(id)!.settings;

test("visitors meet a redirect, a page for unknown addresses and a footer text once they are published", async () => {
  const { world } = await openScreen("/brand/10/websites/1?panel=settings");
  const visit = visitorOf(world);
  await fill({ "Footer text": "Run by volunteers", Instagram: "@lanternhall" });
  await choose("Page not found", "Visit");
  await press("Add a redirect");
  // The website already has one redirect, so the added row is the second.
  const [, from] = await screen.findAllByLabelText("Old address");
  // Both rows have fields with the same labels; later fills are confined to this element to reach
  // the new row.
  const row = from!.closest("[data-field-name=redirects] > div > div") as HTMLElement;
  // Without the slash at its end the target is the old address itself, so visitors would go round
  // in a circle.
  await fill({ "Old address": "/parking", "Goes to": "/parking/" }, row);
  await press("Save changes");
  await within(row).findByText(/^Enter a path on your website/);
  screen.getByText(/^Enter a web address/);
  await fill({ Instagram: "instagram.com/lanternhall" });
  await fill({ "Old address": "/private-hire", "Goes to": "/visit" }, row);
  await press("Save changes");
  // This redirect is accepted and saved, but a page already answers at its address, so the form
  // warns that the page wins.
  await screen.findByText("/private-hire (visitors see the page “Private hire”)");
  await fill({ "Old address": "/parking" }, row);
  await press("Save changes");
  await waitFor(() => expect(settingsOf(world).redirects).toHaveLength(2));
  // Saving alone changes nothing for visitors: until the website is published, the address is
  // still unknown.
  expect((await visit("/parking")).status).toBe(404);

  await press("Publish changes");
  // The dialog's button has the same name as the one that opened it, so it is looked for inside
  // the dialog.
  await press("Publish changes", await findDialog());
  await screen.findByText("Your website is live");
  expect((await visit("/parking")).headers.get("Location")).toBe("/visit");
  const missing = await visit("/nowhere");
  expect(missing.status).toBe(404);
  // The `s` flag lets `.*` run across line breaks, so the two texts may be far apart but must come
  // in this order.
  expect(await missing.text()).toMatch(/Write to us.*Run by volunteers/s);
});

test("two people's settings both stay, and a refused redirect is told beside the list", async () => {
  const { world, failNext } = await openScreen("/brand/10/websites/1?panel=settings");
  await fill({ "Footer text": "Mine", "Goes to": "/visit" });
  const site = sites(world).find("1")!;
  const theirs = { from: "/bar", to: "/visit" };
  const redirects = [...(site.settings.redirects as object[]), theirs];
  // Writes another person's save straight into the record. The changed lock version makes the
  // form's own out of date, so the next save leads to the question which version to keep.
  Object.assign(site, { settings: { ...site.settings, gtm_id: "GTM-THEIRS", redirects }, lock_version: 9 });
  await press("Save changes");
  await press("Keep my version", await findDialog());
  await waitFor(() => expect(settingsOf(world).footer_text).toBe("Mine"));
  expect(settingsOf(world)).toMatchObject({
    gtm_id: "GTM-THEIRS",
    redirects: [{ from: "/gigs", to: "/visit" }, theirs],
  });

  // The other person's redirect must have arrived in the form before it can be removed below.
  await waitFor(() => expect(screen.getAllByLabelText("Goes to")).toHaveLength(2));
  // A 400 is shown at the list only if the save changes the redirects, which is why one is removed
  // before saving.
  failNext("PATCH", { status: 400, message: "That page is closed" });
  await press("Remove /bar");
  await press("Save changes");
  const list = document.querySelector<HTMLElement>("[data-field-name=redirects]")!;
  await within(list).findByText("That page is closed");
});

test("settings that were typed before publishing are saved after it without a question", async () => {
  const { world } = await openScreen("/brand/10/websites/2?panel=settings");
  await fill({ "Footer text": "Mine" });
  await press("Publish");
  await press("Publish", await findDialog());
  await press("Done");
  // Publishing has raised the site's version since the text was typed. Nothing here answers a
  // dialog, so if the save asked about a conflict, the text would never arrive and the test would
  // fail.
  await press("Save changes");
  await waitFor(() => expect(settingsOf(world, "2").footer_text).toBe("Mine"));
});

test("an own domain waits for its records, and becomes the main address once it is secure", async () => {
  const { world } = await openScreen("/brand/10/websites/1?panel=domains");
  const visit = visitorOf(world);
  await press("Connect your own domain");
  await fill({ "Connect your own domain": "https://www.hall.example/" }, await findDialog());
  await press("Connect", await findDialog());
  const row = (await screen.findByText("www.hall.example", { selector: "li > span" })).closest("li")!;
  within(row).getByText("Waiting for your records");

  const domain = domains(world).all(({ is_custom }) => is_custom)[0]!;
  // Relies on the order of the records: first the certificate's, then the routing's.
  const [certificate, routing] = recordsFor(domain).map(({ value }) => value);
  // Plays the domain provider, telling the local API which record values it has found for the
  // domain.
  const answer = (records: Record<string, string>) =>
    createApi(world).request(`/_outside/domain-provider/${domain.id}`, {
      method: "POST",
      body: new URLSearchParams(records).toString(),
    });
  // One right record isn't enough: with a wrong certificate value the domain stays insecure and
  // visitors get a 404, however much time passes.
  await answer({ certificate: "wrong", routing: routing! });
  world.clock.advance(10 * MINUTE);
  await press("Check again", row);
  await screen.findByText(/^Not secure yet/);
  expect((await visit("/", "www.hall.example")).status).toBe(404);

  await answer({ certificate: certificate!, routing: routing! });
  // Right records don't make the domain secure at once. The first check after them finds it being
  // secured, and it takes two more minutes and another check to finish.
  world.clock.advance(2 * MINUTE);
  await press("Check again", row);
  await within(row).findByText("Securing your address");
  world.clock.advance(2 * MINUTE);
  await press("Check again", row);
  await screen.findByText("Your address is secure");
  await press("Make primary", row);
  await screen.findByText("Primary web address updated.");
  expect((await visit("/", "www.hall.example")).status).toBe(200);
  const [primary] = domains(world).all(({ is_primary }) => is_primary);
  expect(primary).toBe(domain);
});

test.each([
  ["at its other address", "1", /^Disconnect hall.example\? Your site will stay online/],
  ["nowhere", "2", /^Disconnect hall.example\? Nobody will be able to open your website/],
])("whoever disconnects a domain reads that the website then opens %s", async (_, siteId, question) => {
  const world = new World();
  const row = { brandId: "10", siteId, is_custom: true, is_primary: false, is_verified: false };
  // Neither domain is verified. For website 2 the question must still say that nobody can open it,
  // so "not-yet.example" doesn't count as an address that remains.
  for (const name of ["hall.example", "not-yet.example"]) domains(world).create({ ...row, name });
  await openScreen(`/brand/10/websites/${siteId}?panel=domains`, { world });
  const listed = (await screen.findByText("hall.example", { selector: "li > span" })).closest("li")!;
  await press("Remove", listed);
  within(await findDialog()).getByText(question);
});

test("an event's website offers travel", async () => {
  const { sent } = await openScreen("/event/102/site?panel=settings");
  const travel = await screen.findByRole("region", { name: "Travel bookings" });
  await fill({ "Arrival airports": "brs, London" }, travel);
  await press("Save travel settings", travel);
  // The hint and the error message are the same text, so it stands there twice once "London" has
  // been refused.
  await waitFor(() => expect(within(travel).getAllByText(/^Enter up to five airport codes/)).toHaveLength(2));
  await fill({ "Arrival airports": "brs, lhr" }, travel);
  await press("Save travel settings", travel);
  await screen.findByText("Your travel settings are saved.");
  // One request in all: the refused attempt sent nothing. It holds just the changed field, with
  // the codes in capitals, and the version it is based on.
  expect(sent("PATCH")).toEqual([{ arrival_airports: ["BRS", "LHR"], expected_version: 1 }]);
});

test("travel dates that were left behind by the event show by themselves, until they are changed", async () => {
  const { patch, world } = signIn();
  const { startDate = "", endDate = "" } = world.events.find("102")!;
  // The first ten characters of a date with time are its day, so the travel dates match the event
  // exactly to begin with.
  const days = { default_check_in: startDate.slice(0, 10), default_check_out: endDate.slice(0, 10) };
  await patch("events/102/travel-settings", days);
  // Each call opens the screen afresh, since the fold opens by itself only as long as nothing has
  // been decided in that form. The button tells its state: "More" when closed, "Fewer" when open.
  const open = async () => {
    await openScreen("/event/102/site?panel=settings", { world });
    return (await screen.findByRole("button", { name: /^(More|Fewer) travel options$/ })).textContent;
  };
  expect(await open()).toMatch("More");
  // The event moves but the travel settings keep their old days, which no longer fit.
  world.events.change("102", { startDate: "2031-01-10 20:00:00", endDate: "2031-01-10 23:00:00" });
  expect(await open()).toMatch("Fewer");
  await screen.findByText(/^These dates don't fit the event any more/);
  // 9 to 12 January encloses the event on the 10th, so the fold has no reason to open.
  await patch("events/102/travel-settings", { default_check_in: "2031-01-09", default_check_out: "2031-01-12" });
  expect(await open()).toMatch("More");
});
