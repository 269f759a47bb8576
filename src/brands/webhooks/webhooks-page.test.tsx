/*
 * Runs the webhooks screen against the local API and checks both what is shown and what is stored.
 * The world returned with the screen gives direct access to the stored data, which lets a test
 * play a colleague who changes something while the page is open. The order of such changes
 * matters: the page must already hold its copy for a conflict to arise.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { deliveries, RECEIVER, webhooks } from "../../../local-api/brands/webhook-deliveries.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";

const SEEDED = `${RECEIVER}/ok/box-office-sheet`;

test("a tour's new webhook takes https only, and gets the test and a published event", async () => {
  const { world, user } = await openScreen("/tour/20/webhooks");
  await press("Add webhook");
  const dialog = await findDialog();
  await fill({ "Web address": "http://example.com" }, dialog);
  await user.click(within(dialog).getByRole("radio", { name: /Event published/ }));
  await press("Add webhook", dialog);
  await screen.findByText("The address must start with https://");
  // The same dialog is sent again, so this also shows that a refused address leaves the form
  // usable.
  await fill({ "Web address": `${RECEIVER}/ok` }, dialog);
  await press("Add webhook", dialog);
  await press("Send test");
  await screen.findByText("Your address received the test.");

  const api = signIn(USERS.owner, world);
  for (const id of ["101", "102"]) {
    // Set back in the data first, so that the request that follows is a real change to published.
    world.events.change(id, { status: "unpublished" });
    await api.put(`events/${id}/status`, { status: "published" });
  }
  // Matching an array also checks its length: the test and event 102 were delivered, and nothing
  // for event 101.
  expect(deliveries(world).all()).toMatchObject([
    { body: { test: true } },
    { body: { responseFormat: "summary", event: { id: "102" } } },
  ]);
});

test.each([
  [`${RECEIVER}/broken`, /Your address answered with 500/],
  ["https://elsewhere.example/ok", /We could not reach your address/],
])("a test to %s says what happened", async (url, words) => {
  const { world } = await openScreen("/brand/10/webhooks");
  // The version is left alone, so the page's copy still matches and the test is sent rather than
  // refused as out of date.
  webhooks(world).change("1", { url });
  await press("Send test");
  await screen.findByText(words);
});

test("a test to an address that a colleague has just changed says so", async () => {
  const { world } = await openScreen("/brand/10/webhooks");
  // Waits until the row is there with its old version. If the data changed earlier, the page might
  // load version 2 and meet no conflict.
  await screen.findByRole("button", { name: "Send test" });
  webhooks(world).change("1", { url: `${RECEIVER}/ok/theirs`, version: 2 });
  await press("Send test");
  await screen.findByText(/^Someone else changed this webhook just now/);
});

test("another admin sees part of the address, and switching off keeps all of it", async () => {
  const { world, user } = await openScreen("/brand/10/webhooks", { as: USERS.admin });
  await user.click(await screen.findByLabelText(`Send updates to ${RECEIVER}/…`));
  await screen.findByText("Webhook turned off");
  // Looks through the whole page, so the hidden end of the address may not turn up in any text,
  // while the next line shows that the stored address stayed complete.
  expect(document.body.textContent).not.toContain("box-office-sheet");
  expect(webhooks(world).find("1")).toMatchObject({ url: SEEDED, enabled: false });
});

test("two edits are merged, and a webhook deleted meanwhile can be added again", async () => {
  const { world } = await openScreen("/brand/10/webhooks");
  await press(`Edit the webhook for ${SEEDED}`);
  const dialog = await findDialog();
  await fill({ "Web address": `${RECEIVER}/ok/mine` }, dialog);
  // The colleague's save comes after the dialog opened, so the form still starts from the seeded
  // webhook, and the raised version makes my save conflict.
  webhooks(world).change("1", { url: `${RECEIVER}/ok/theirs`, enabled: false, version: 2 });
  await press("Save changes", dialog);
  await press("Reload", dialog);
  await screen.findByText(/Someone else changed the web address to .*theirs/);

  webhooks(world).remove("1");
  await press("Save changes", dialog);
  await screen.findByText(/Someone else deleted this webhook/);
  await press("Add webhook", dialog);
  await screen.findByText("Webhook added");
  expect(webhooks(world).all()).toMatchObject([{ url: `${RECEIVER}/ok/mine`, enabled: false }]);
});
