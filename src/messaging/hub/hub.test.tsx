import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { campaigns, createCampaign } from "../../../local-api/messaging/records.ts";
import { World } from "../../../local-api/world.ts";
import { countSms } from "../sms-count";

const DRAFT = "/brand/10/messaging/campaigns/1";

test.each([
  ["a".repeat(160), 1, undefined],
  ["a".repeat(161), 2, undefined],
  [`${"a".repeat(69)}🎉`, 2, "🎉"],
])("the parts of a text, %#", (text, segments, unicodeCharacter) => {
  expect(countSms(text)).toMatchObject({ segments, unicodeCharacter });
});

test("two people edit one draft, and neither loses a field", async () => {
  const { world } = await openScreen(DRAFT);
  await screen.findByText("Ready to go out");
  await fill({ Name: "Mine" });
  const row = campaigns(world).change("1", { subject: "Theirs", version: 2, updatedBy: "2" });
  await press("Save changes");
  await screen.findByText(/Tobias Okafor saved changes/);
  await press("Save mine instead");
  await screen.findByText("Changes saved.");
  expect(row).toMatchObject({ name: "Mine", subject: "Theirs" });
});

test("an approved suggestion is scheduled", async () => {
  const { world } = await openScreen("/event/101/messaging");
  await press("Approve", await screen.findByRole("listitem", { name: /week to go/ }));
  await press("Approve", await findDialog());
  await screen.findByText("Suggestion approved");
  expect(campaigns(world).all(({ suggestionId }) => !!suggestionId)).toMatchObject([{ status: "scheduled" }]);
});

test("a message that is saved as a template starts another", async () => {
  const { user } = await openScreen(DRAFT);
  await press("Save as template");
  await fill({ Name: "Door times" }, await findDialog());
  await press("Save template");
  await screen.findByText("Template saved.");
  await user.click(screen.getByRole("link", { name: "Back to messages" }));
  await press("New email");
  await press("Use this", await within(await findDialog()).findByRole("listitem", { name: "Door times" }));
  await screen.findByRole("heading", { level: 1, name: "Door times" });
});

test("a message is scheduled, and is a draft again once that is cancelled", async () => {
  const { world } = await openScreen(DRAFT);
  await press("Schedule");
  await press("Schedule", await findDialog());
  await screen.findByText(/Goes out on/);
  expect(screen.getByLabelText<HTMLInputElement>("Subject line").disabled).toBe(true);
  await press("Cancel schedule");
  await screen.findByText("Ready to go out");
  expect(campaigns(world).find("1")).toMatchObject({ status: "draft", scheduledAt: undefined });
});

test("a message that can't be started says so once, and the dialog stays", async () => {
  const { failNext } = await openScreen("/brand/10/messaging/campaigns");
  await press("New text");
  failNext("POST /api/brands/10/messaging/campaigns", { status: 422, fields: { name: "No room" } });
  await press(/Start from a blank message/);
  await screen.findByText("No room");
  await press(/Start from a blank message/);
  await screen.findByLabelText("Text message");
});

test("300 messages are searched on the server", async () => {
  const world = new World();
  for (let place = 1; place <= 300; place++) createCampaign(world, { brandId: "10", name: `Letter ${place}` });
  const { user } = await openScreen("/brand/10/messaging/campaigns", { world });
  await user.type(await screen.findByPlaceholderText("Search by name or subject"), "letter 287");
  await screen.findByRole("link", { name: "Letter 287" });
});

test("a template is switched off, and a text template is created and deleted", async () => {
  const { user } = await openScreen("/brand/10/messaging/templates");
  async function choose(name: string, action: string) {
    await user.click(
      within(await screen.findByRole("listitem", { name }))
        .getAllByRole("button")
        .at(-1)!,
    );
    await user.click(await screen.findByRole("menuitem", { name: action }));
  }
  await choose("Press", "Switch off");
  await screen.findByText(/"Press" is switched off/);
  await user.click(screen.getByRole("tab", { name: "Texts" }));
  await press("New text template");
  await fill({ Name: "Late doors", "Text message": "Doors open later." }, await findDialog());
  await press("Save template");
  await screen.findByText("Template saved.");
  await choose("Late doors", "Delete");
  await press("Delete", await findDialog());
  await screen.findByText("Template deleted.");
});
