/*
 * Runs the settings screen and the sender's parser against the local API, whose clock the tests
 * move by hand. They follow a number from request to release, check who may mark it as registered,
 * and pin how an unknown status is read and what a save sends.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock.ts";
import { canSendMarketingTexts } from "../../../local-api/messaging/settings.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { SmsSender } from "./sms-sender";

const PAGE = "/brand/10/messaging/settings";

// The address without a dot in its domain must block the button even though the charges are agreed
// to. The spaces around the business name must be gone from what is sent.
test("a number is asked for with agreed charges and a good address, becomes active and can be given up", async () => {
  const { user, world, sent } = await openScreen(PAGE);
  await press("Get a text number");
  const dialog = await findDialog();
  await user.click(within(dialog).getByLabelText("I agree to these charges for my brand."));
  await fill({ "Contact email": "mara@lanternhall", "Business name": " Lantern " }, dialog);
  await screen.findByText("Enter a valid email address.");
  expect(within(dialog).getByRole<HTMLButtonElement>("button", { name: "Get number" }).disabled).toBe(true);
  await fill({ "Contact email": "mara@lanternhall.example" }, dialog);
  await press("Get number", dialog);
  await screen.findByText(/setting up your text number in United Kingdom/);
  expect(sent("POST /api/brands/10/messaging/sms-sender")).toMatchObject([{ country: "GB", business_name: "Lantern" }]);

  // Five seconds of the local API's clock take a GB number past provisioning to active, with no
  // step by staff.
  world.clock.advance(5 * SECOND);
  await press("Give up number");
  expect(canSendMarketingTexts(world, "10")).toBe(true);
  await press("Give up number", await findDialog());
  await screen.findByRole("button", { name: "Get a text number" });
  expect(canSendMarketingTexts(world, "10")).toBe(false);
});

// The same five seconds leave a US number waiting for registration. The owner gets a 403, then
// staff open the screen on the same world, so they see the number that the owner asked for.
test("a number that waits for the carriers sends no marketing, and only staff mark it as approved", async () => {
  const api = signIn(USERS.owner);
  const sender = "brands/10/messaging/sms-sender";
  await api.post(sender, { country: "US", business_name: "Lantern", contact_email: "a@b.example" });
  api.world.clock.advance(5 * SECOND);
  expect((await api.post(`${sender}/mark-registered`)).status).toBe(403);
  expect(canSendMarketingTexts(api.world, "10")).toBe(false);
  await openScreen(PAGE, { world: api.world, as: USERS.platformStaff });
  await press("Mark as approved");
  await screen.findByText("Your text number: +12025550143");
});

// The rows run from the most that is known to the least, and each drops the fact that decided the
// row before it.
test.each([
  [{ phone_number: "+441174960143", activated_at: "2027-01-20 12:00:00" }, "active"],
  [{ phone_number: "+441174960143" }, "pending_registration"],
  [{ country: "GB" }, "provisioning"],
  [{}, "none"],
])("under a status of the platform's own, a text number goes by what is known of it: %j", (sender, status) => {
  // "in_use" is not in the parser's list, so the status is worked out from the other fields.
  // "failed" is in the list and must win over them, even with a number present.
  expect(parse(SmsSender, { status: "in_use", ...sender })).toMatchObject({ status });
  expect(parse(SmsSender, { status: "failed", ...sender })).toMatchObject({ status: "failed" });
});

// The exact match would fail if an untouched field were sent along, or if the save went out twice.
test("only what was changed is saved, with the version", async () => {
  const { sent } = await openScreen(PAGE);
  await fill({ "Maximum messages per person each week": "5" });
  await press(/^Save/);
  await waitFor(() =>
    expect(sent("PATCH /api/brands/10/messaging/settings")).toEqual([{ weekly_marketing_limit: 5, version: 1 }]),
  );
});
