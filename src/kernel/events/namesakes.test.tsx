/*
 * Runs the app against a local world whose events are renamed to share a name, and checks what
 * tells them apart: the day, the range of days, or the hour where the day is the same too. Each
 * test changes the world before it opens a screen.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { World } from "../../../local-api/world.ts";

test("nights of one name are told apart by their day, on their pages and in what is done from elsewhere", async () => {
  const world = new World();
  for (const [id, day] of [
    ["101", "2099-01-02"],
    ["102", "2099-01-03"],
  ] as const)
    world.events.change(id, { displayName: "Club night", startDate: `${day} 23:00:00`, endDate: `${day} 23:59:00` });
  await openScreen("/event/102/guest-tickets", { world });
  await screen.findByRole("button", { name: /^Club night 3 Jan 2099/ });
  // The title parts name and day with a bar, whereas the dialog below joins them with a dot.
  expect(document.title).toMatch("Guest Tickets | Club night | 3 Jan 2099");

  await openScreen("/", { world });
  await press(/^Issue Guest Ticket/);
  await press(/^Club night 2 Jan 2099/);
  await screen.findByRole("dialog", { name: "Issue Guest Tickets — Club night · 2 Jan 2099" });
});

test("a run of performances goes by all its days, not by its first", async () => {
  const world = new World();
  world.events.change("101", { displayName: "Cinderella" });
  // Only a listed event with time slots is named by its range; this change sets no such flag, so
  // event 104 has to have it already.
  const run = { startDate: "2099-01-02 14:00:00", endDate: "2099-01-13 20:30:00" };
  world.events.change("104", { displayName: "Cinderella", ...run });
  await openScreen("/event/104/guest-tickets", { world });
  // `\D+` takes any separator without digits between the 2 and the 13.
  await screen.findByRole("button", { name: /^Cinderella 2\D+13 Jan 2099/ });
});

test("a matinee and an evening of one name are told apart by their hour, wherever an event is chosen", async () => {
  const world = new World();
  // Both start on 18 December, so the day alone wouldn't do and the hour is added.
  for (const [id, hour] of [
    ["101", 14],
    ["102", 18],
  ] as const)
    world.events.change(id, { displayName: "The Snow Queen", startDate: `2099-12-18 ${hour}:00:00` });
  await openScreen("/events", { world });
  await screen.findByText("18 Dec 2099, 14:00");
  await screen.findByText("18 Dec 2099, 18:00");

  await openScreen("/", { world });
  await press(/^Issue Guest Ticket/);
  await screen.findByRole("button", { name: /^The Snow Queen 18 Dec 2099, 14:00/ });
});
