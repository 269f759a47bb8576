import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import { workflows } from "../../../local-api/social/workflows/workflows.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/workflows";
test("an event's template becomes an auto-reply; one that can't be switched on is saved all the same", async () => {
  const { world, failNext } = await openScreen(`${PAGE}?event_id=101`);
  await press("Set up Guest list");
  const dialog = await findDialog();
  await press("Next", dialog);
  await fill({ Message: "Come in!" }, dialog);
  await press("Next", dialog);
  await within(dialog).findByText("Add {link} to your message. That's where each fan's invitation goes.");
  await press("Link", dialog);
  await press("Next", dialog);
  await press("Next", dialog);
  await within(dialog).findByText("Come in!(your ticket link)");
  failNext(/PATCH .*social\/workflows/, { status: 422, message: "Reconnect this account first" });
  await press("Save and turn on", dialog);
  await screen.findByText("Auto-reply saved, but we couldn't turn it on: Reconnect this account first");
  expect(workflows(world).all().at(-1)).toMatchObject({
    status: "paused",
    action_config: { event_id: 101, message_template: "Come in!{link}" },
  });
});

test("an auto-reply whose answer to switching it on was lost is known to be on", async () => {
  const { world, failNext } = await openScreen(`${PAGE}?event_id=101`);
  await press("Set up Ticket link");
  const dialog = await findDialog();
  await press("Review", dialog);
  failNext(/PATCH .*social\/workflows/, { status: 0, isCarriedOut: true });
  await press("Save and turn on", dialog);
  await screen.findByText("Auto-reply is on. Fans get answers straight away.");
  expect(workflows(world).all().at(-1)?.status).toBe("active");
});

test("whoever switches an auto-reply that a colleague has just changed sees how it stands", async () => {
  const { world, user } = await openScreen(PAGE);
  const toggle = await screen.findByRole("switch", { name: "Turn Thanks for stories on or off" });
  await signIn(undefined, world).patch("brand/10/social/workflows/5", { name: "Thanks, all!", lock_version: 1 });
  await user.click(toggle);
  await screen.findByText("Thanks, all!");
  expect(screen.getByRole("switch", { name: "Turn Thanks, all! on or off" })).toHaveProperty("checked", true);
  await user.click(screen.getByRole("switch", { name: "Turn Thanks, all! on or off" }));
  await screen.findByText("Auto-reply paused. Nothing is sent until you turn it back on.");
});

test("a change leaves alone the settings that this page doesn't know", async () => {
  const { world, user } = await openScreen("/brand/10/social/templates");
  const { trigger_config, action_config } = workflows(world).find(1)!;
  Object.assign(trigger_config, { media_scope: "reels", daily_cap: 5 });
  Object.assign(action_config, { tone: "warm" });
  await user.click(screen.getByRole("link", { name: "Auto-replies" }));
  await press(/More actions/, await rowOf("Ticket link under every post"));
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const dialog = await findDialog();
  await fill({ Name: "Tickets" }, dialog);
  await press("Options", dialog);
  await fill({ "Daily limit": "7" }, dialog);
  await press("Next", dialog);
  await press("Save auto-reply", dialog);
  await screen.findByText("Auto-reply updated.");
  expect(workflows(world).find(1)).toMatchObject({
    name: "Tickets",
    trigger_config: { media_scope: "reels", daily_cap: 7 },
    action_config: { tone: "warm", event_id: 101 },
  });
});

test("an auto-reply that has answered fans keeps its event", async () => {
  const { user } = await openScreen(PAGE);
  const eventOf = async (name: string) => {
    await press(/More actions/, await rowOf(name));
    await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
    const dialog = await findDialog();
    await press("Next", dialog);
    const event = await within(dialog).findByRole("combobox", { name: "Event" });
    const isSettled = !!within(dialog).queryByText(/^This auto-reply has already answered fans for this event/);
    await press("Cancel", dialog);
    return [isSettled, event.hasAttribute("disabled")];
  };
  expect(await eventOf("Presale of The Velvet Foxes")).toEqual([true, true]);
  expect(await eventOf("Guest list for the opening night")).toEqual([false, false]);
  expect(await eventOf("Thanks for stories")).toEqual([false, false]);
});

test("one of a newer kind is shown, but can't be edited; deleting asks first", async () => {
  const { world, user } = await openScreen(PAGE);
  const row = await rowOf("Vouchers in the live stream");
  within(row).getByText("An auto-reply this page can't show yet");
  await press(/More actions/, row);
  expect(screen.queryByRole("menuitem", { name: "Edit" })).toBeNull();
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await press("Delete auto-reply", await findDialog());
  await screen.findByText("Auto-reply deleted.");
  expect(workflows(world).find(6)).toBeUndefined();
});

test("a presale is launched to its ready fans once, after a question", async () => {
  const world = new World();
  world.events.change("102", { salesStartDate: "2090-01-07 10:00:00" });
  await openScreen(`${PAGE}?presale_id=2`, { world });
  await press(/^Launch to 13/);
  // Their invitations don't work before.
  await screen.findByText("Tickets on sale: 7 Jan 2090, 10:00");
  const dialog = await findDialog();
  await fill({ "Email subject": "Your tickets", "Email message": "Come!", Message: "Here" }, dialog);
  await press("Review & launch", dialog);
  await within(dialog).findByText("The message must include {link}. That’s where each fan’s invitation goes.");
  await fill({ Message: "Here: {link}" }, dialog);
  await press("Review & launch", dialog);
  await press("Launch now");
  await screen.findByText("Presale launched — inviting 13 fans.");
  await waitFor(() => expect(screen.queryByRole("button", { name: "Launch to 0 ready fans" })).not.toBeNull());
  expect(messagesOf(world).all(({ subject }) => subject === "Your tickets")).toHaveLength(13);
});

test("an address that names an auto-reply which is gone says so", async () => {
  await openScreen(`${PAGE}?workflow_id=999`);
  await within(await findDialog()).findByRole("button", { name: /back/i });
});
