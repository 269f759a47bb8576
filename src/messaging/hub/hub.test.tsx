import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { campaigns } from "../../../local-api/messaging/records.ts";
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
