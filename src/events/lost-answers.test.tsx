/*
 * Checks what the pages show when a write is carried out but its answer never arrives, and in one
 * case when a write simply fails. Each test opens a screen on a local world, arms failNext for the
 * coming request, confirms the action and looks at the page; some also look into the world itself.
 * Arming has to come before the press that sends the request.
 */
import { screen, waitFor, within } from "@testing-library/react";
import type { UserEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { messagesOf } from "../../local-api/outside/messages.ts";
import { World } from "../../local-api/world.ts";

/**
 * Status 0 stands for no answer, while isCarriedOut has the world apply the change all the same,
 * as the deletion test confirms.
 */
const LOST = { status: 0, isCarriedOut: true } as const;
const NAME = "Sunday Comedy Cellar";

function worldWithUnpublishedEvent(): World {
  const world = new World();
  world.events.change("103", { status: "unpublished", scheduledAt: "" });
  return world;
}

/**
 * Opens the More menu of the card with this name and picks an action. The menu item is looked up
 * on the whole screen, not within the card. The returned card lets a test check the same element
 * after the write.
 */
async function chooseFromCard(user: UserEvent, action: string, name = NAME): Promise<HTMLElement> {
  const card = (await screen.findByText(name)).closest("article")!;
  await user.click(within(card).getByRole("button", { name: "More" }));
  await user.click(await screen.findByRole("menuitem", { name: action }));
  return card;
}

test("a duplicate whose answer is lost shows in the list", async () => {
  const { user, failNext } = await openScreen("/events");
  await chooseFromCard(user, "Duplicate Event");
  await fill({ "Event name": "Cellar, second night" });
  failNext("/duplicate/", LOST);
  await press("Duplicate Event", await findDialog());
  await screen.findByText("Cellar, second night");
});

test("an event whose deletion's answer is lost leaves the list", async () => {
  const { world, user, failNext } = await openScreen("/events");
  await chooseFromCard(user, "Delete Event", "Songwriters' Round");
  failNext("DELETE /api/events/106", LOST);
  await press(/^Delete/, await findDialog());
  await waitFor(() => expect(screen.queryByText("Songwriters' Round")).toBeNull());
  // The list alone could leave out an event that still exists, so the world is asked too.
  expect(world.events.find("106")).toBeUndefined();
});

// Both settings of sendsNamedOnly must end with the same status on the card.
test.each([false, true])(
  "an event whose publication's answer is lost shows as published on its card (named fields only: %s)",
  async (sendsNamedOnly) => {
    const { user, failNext } = await openScreen("/events", { world: worldWithUnpublishedEvent(), sendsNamedOnly });
    const card = await chooseFromCard(user, "Publish");
    failNext("PUT /api/events/103/status", LOST);
    await press("Publish", await findDialog());
    // A string has to match an element's whole text, so the earlier "Unpublished" would not pass
    // for it.
    await within(card).findByText("Published");
  },
);

test("such an event shows as published on its own pages too", async () => {
  const { failNext } = await openScreen("/event/103/details", { world: worldWithUnpublishedEvent() });
  await press(/^Publish/);
  failNext("PUT /api/events/103/status", LOST);
  await press("Publish", await findDialog());
  await screen.findAllByText("Published");
  expect(screen.queryByText("Unpublished")).toBeNull();
});

test("a cancelled event whose answer is lost shows as cancelled", async () => {
  const { failNext } = await openScreen("/event/102/details");
  await press("Cancel Event");
  // getByText throws when nothing matches, so this line checks without an expect that the dialog
  // names the event.
  within(await findDialog()).getByText(/^The Velvet Foxes · /);
  failNext("/events/102/cancel", LOST);
  await press("Cancel Event", await findDialog());
  await screen.findByText(/This event is cancelled\./);
  await screen.findAllByRole("link", { name: "Open orders" });
});

test("a postponement that fails keeps what was typed, with the event's time on a day without one", async () => {
  const { failNext } = await openScreen("/event/102/details");
  await press("Postpone Event");
  // Kept because a second dialog opens for the confirmation; the alert and the typed values are
  // looked up in this first one.
  const dialog = await findDialog();
  await fill(
    {
      "New start date (optional)": "6 May 2090",
      "Postponement banner will be shown until": "2090-03-01 10:00",
      "Refund policy text": "Write to us",
    },
    dialog,
  );
  // Unlike LOST, this failure is answered and is not marked as carried out.
  failNext("/events/102/postpone", { status: 500 });
  await press("Postpone Event", dialog);
  await press("Confirm postponement", await findDialog());
  await within(dialog).findByRole("alert");
  const valueOf = (label: string) => within(dialog).getByLabelText<HTMLInputElement>(label).value;
  expect(valueOf("Refund policy text")).toBe("Write to us");
  // The date was typed without a time, and the field now adds 20:00, the event's own.
  expect(valueOf("New start date (optional)")).toBe("6 May 2090 20:00");
});

test("a hidden location whose answer is lost reaches ticket holders once, also when somebody has looked elsewhere", async () => {
  const world = new World();
  const { venue } = world.events.find("101")!;
  world.events.change("101", { venue: { ...venue!, flagHidden: true } });
  const { failNext, user } = await openScreen("/event/101/details", { world });
  async function send() {
    await press("Email the location to ticket holders");
    await press("Confirm", await findDialog());
  }
  // Holds for one request only, so the second send below gets its answer.
  failNext("/venue/notify", LOST);
  await send();
  await screen.findByText(/may have been saved/);
  const sent = messagesOf(world).all().length;
  // Without this, the last comparison would also pass if no message had ever been sent.
  expect(sent).toBeGreaterThan(0);

  await user.click(screen.getByRole("link", { name: "Home" }));
  // Waits until the first page is gone, so that the second send presses the button of the reopened
  // page and not the old one.
  await waitFor(() =>
    expect(screen.queryByRole("button", { name: "Email the location to ticket holders" })).toBeNull(),
  );
  history.back();
  await send();
  await screen.findByText(/on its way to your ticket holders/);
  // The second send reports success to the user but adds no messages.
  expect(messagesOf(world).all()).toHaveLength(sent);
});
