/*
 * Follows shared event templates from the brand's form, through review, to the wizard that builds
 * an event from them. Two tests work through the screen and two call the local API directly, and
 * both kinds read or prepare records in the World behind it. They pin down relative prices, what a
 * template leaves out, and which role may take which step. The order of the calls matters, since
 * each status decides what the next call may do.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { templatesOf } from "../../../local-api/events/event-templates.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";
import { applyEventTemplate } from "../wizard/templates/apply-template";
import { CommunityTemplate, communityTemplateToWizardTemplate } from "../wizard/templates/community-templates";
import { defaultAnswers } from "../wizard/templates/template";

const PAGE = "/brand/10/event-templates";

test("an event is shared with its prices in proportion, and sent for review", async () => {
  const { user, world } = await openScreen(PAGE);
  // The name must match one combobox on the screen, which is why the pattern for the event field
  // is anchored at both ends: /^Event/ would match the event type as well.
  async function choose(name: RegExp, option: RegExp) {
    await user.click(screen.getByRole("combobox", { name }));
    await user.click(await screen.findByRole("option", { name: option }));
  }
  await press("New template");
  await fill({ Title: "Winter gig", Summary: "Standing, with a balcony" }, await findDialog());
  await choose(/^Event\W*$/, /Winter Lights/);
  await choose(/^Event type/, /Concert/);
  await choose(/sets the prices/, /General Admission/);
  await press("Save");
  await press("Send for review");
  await press("Send for review", await findDialog());
  await screen.findByText("In review");

  // Once the template is in review, its own brand can neither edit it nor decide on it.
  expect(screen.queryByRole("button", { name: /Edit|Publish|Reject/ })).toBeNull();
  // The template just shared is the last one stored. Mapping names to prices lets the check below
  // ignore the order of the tiers and any further ones.
  const prices = Object.fromEntries(
    templatesOf(world)
      .all()
      .at(-1)!
      .tiers.map(({ name, price }) => [name, price]),
  );
  // The anchor is 1 by definition, and 0.75 means that Early Bird costs three quarters of it.
  expect(prices).toMatchObject({ "General Admission": 1, "Early Bird": 0.75 });
});

test("an event made from a shared one sells the same way: in turn, with its tables, and nothing that was hidden", async () => {
  const api = signIn(USERS.owner);
  const { world } = api;
  // The template has to carry both flags over: General Admission comes back below as
  // isAfterPrevious and refundedUponCheckIn.
  ticketTypes(world).change("202", { flagAlwaysAvailable: false, flagRefundedUponCheckIn: true });
  // An inactive type must not be copied, so 204 is missing from the rows expected below.
  ticketTypes(world).change("204", { active: false });
  const about = { title: "Gig", summary: "Standing", event_type: "concert", anchor_tier: "General Admission" };
  const { data } = await api.post("brands/10/event-templates", { ...about, event_id: "101" });
  // Writes the status straight into the store, as the review has a test of its own and the gallery
  // needs a published template.
  templatesOf(world).change(data.id, { status: "published" });
  const shared = (await api.get("event-templates")).data.at(-1);
  // Parsed as the wizard would read it, so the test covers the field names of the response too.
  const template = communityTemplateToWizardTemplate(parse(CommunityTemplate, shared));
  // Without a capacity the spread adds nothing and the template's default answer stands. String
  // takes the translator's place, so no texts need loading.
  const rowsFor = (capacity?: string) =>
    applyEventTemplate(template, { ...defaultAnswers(template), ...(capacity && { capacity }) }, String);

  expect(rowsFor().tickets.map(({ name, quantity }) => `${name} ${quantity}`)).toEqual([
    "Early Bird 100",
    "General Admission 350",
    "Balcony 80",
  ]);
  // A smaller capacity scales the tickets in proportion: 100, 350 and 80 become 8, 28 and 7,
  // together 43 and so within the 53 asked for.
  expect(rowsFor("53").tickets.map(({ quantity }) => quantity)).toEqual(["8", "28", "7"]);
  expect(rowsFor().tickets[1]).toMatchObject({ isAfterPrevious: true, refundedUponCheckIn: true });
  expect(rowsFor().tables[0]).toMatchObject({ name: "Stage-side Booth", minGuests: 4, maxGuests: 6, quantity: "6" });
});

test("staff reject a template with a reason, which the brand sees", async () => {
  const world = new World();
  // Reject is offered for a template that is in review, so the status is set before the page
  // opens.
  templatesOf(world).change("2", { status: "in_review" });
  await openScreen(PAGE, { world, as: USERS.platformStaff });
  await press("Reject");
  await fill({ Reason: " Too local " }, await findDialog());
  await press("Reject template");
  await screen.findByText("Reviewer: Too local");
  await press("History");
  await screen.findByText("Rejected");
});

test("only staff publish, and other brands find a template until it is withdrawn", async () => {
  const api = signIn(USERS.owner);
  const path = "brands/10/event-templates/2";
  // Searches the whole gallery response for the title, so the check does not depend on where in
  // the list the template stands.
  const isOffered = async () => JSON.stringify((await api.get("event-templates")).data).includes("Quiz night");
  await api.post(`${path}/move`, { move: "withdraw" });
  expect(await isOffered()).toBe(false);
  await api.post(`${path}/move`, { move: "submit" });
  // A template in review is locked, so that staff decide on the wording that was sent in.
  expect((await api.patch(path, { title: "Changed" })).status).toBe(422);
  // The two refusals differ: the brand's move route does not accept publishing and answers 422,
  // while the review route turns the owner away with 403.
  expect((await api.post(`${path}/move`, { move: "publish" })).status).toBe(422);
  expect((await api.post(`${path}/review`, { decision: "publish" })).status).toBe(403);
  await api.as(USERS.platformStaff).post(`${path}/review`, { decision: "publish" });
  expect(await isOffered()).toBe(true);
  expect(await (await api.app.request("/_outside/shop/event-templates/2")).text()).toContain("Team table");
});
