/*
 * Drives the registration desk and the kiosk through whole screens, backed by a local world of
 * sales, badge prints and messages. `openScreen` opens an address and returns that world, along
 * with `failNext` and `hold`, which make a matching request fail or wait. The tests act as a guest
 * or the staff would, then compare what the screen says with what the world has recorded. Those
 * that jump ahead in time switch to fake timers and back at their end.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { badgePrints } from "../../../local-api/desks/registration.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import type { Item } from "../../../local-api/sales/records.ts";
import type { World } from "../../../local-api/world.ts";

/**
 * Only valid tickets of event 101, the one the desk screens are opened for.
 */
const ticketsOf = (world: World) =>
  salesOf(world, "101").orders.flatMap(({ tickets }) => tickets.filter(({ status }) => status === "valid"));

/**
 * Types without pauses and ends with Enter, as a handheld scanner does.
 */
const scan = async (label: string, code: string) =>
  userEvent.type(await screen.findByLabelText(label), `${code}{Enter}`, { delay: null });
const SCAN = "Scan a ticket, or enter a name";

/**
 * One entry for each print of the ticket: its reason, or null for a print that needed none. The
 * length shows how many badges were really made.
 */
const printsOf = (world: World, ticket: string) =>
  badgePrints(world)
    .all(({ ticketId }) => ticketId === ticket)
    .map(({ reason }) => reason);

test("a scan checks in and prints the badge, also after a lost answer, and another badge needs a reason", async () => {
  const print = vi.fn();
  // Puts a bare object in place of the frame's window, so that the preview's call to `print` can
  // be counted.
  vi.spyOn(HTMLIFrameElement.prototype, "contentWindow", "get").mockReturnValue({ print } as unknown as Window);
  const { world, failNext } = await openScreen("/event/101/management/desks?view=registration");
  const [ticket, next] = ticketsOf(world);
  const name = `${ticket!.holder.firstName} ${ticket!.holder.lastName}`;
  // The check-in is carried out but its answer is lost. Trying again must still end in a single
  // printed badge.
  failNext("registration/check-in", { status: 0, isCarriedOut: true });
  await scan(SCAN, ticket!.id);
  await press("Try again");
  await screen.findByRole("dialog", { name: `Badge for ${name}` });
  await waitFor(() => expect(print).toHaveBeenCalledOnce());
  await userEvent.keyboard("{Escape}");
  await screen.findByText(`${name} is checked in`);

  await press("Print again");
  const dialog = await findDialog();
  // Spaces alone don't count as a reason. The two records expected further down show that this
  // press printed nothing.
  await fill({ "Why do they need a new badge?": "  " }, dialog);
  await press("Print again", dialog);
  await within(dialog).findByText("Enter a reason.");
  await fill({ "Why do they need a new badge?": "Fell into the harbour" }, dialog);
  await press("Print again", dialog);
  await screen.findByRole("dialog", { name: `Badge for ${name}, print 2` });
  expect(printsOf(world, ticket!.id)).toEqual([null, "Fell into the harbour"]);

  // Tried again after "busy" it is one request, and later, for the same reason, another.
  for (const isBusy of [true, false]) {
    await userEvent.keyboard("{Escape}");
    if (isBusy) failNext("registration/print", { status: 409, code: "busy" });
    await press("Print again");
    const again = await findDialog();
    await fill({ "Why do they need a new badge?": "Lost" }, again);
    await press("Print again", again);
    if (isBusy) await press("Print again", again);
    await screen.findByRole("dialog", { name: `Badge for ${name}, print ${isBusy ? 3 : 4}` });
  }

  // The next scan needn't wait until somebody has closed the badge, and doesn't go into its preview.
  const preview = screen.getByTitle<HTMLIFrameElement>("Preview");
  // Keys typed inside a frame don't reach the page's own key listener, so the focus has to leave
  // the preview before a scan can be read.
  preview.focus();
  expect(document.activeElement).toBe(preview);
  // A browser blurs the window when the focus moves into a frame. Here the event is fired by hand.
  fireEvent.blur(window);
  await waitFor(() => expect(document.activeElement).not.toBe(preview));
  await userEvent.keyboard(`${next!.id}{Enter}`);
  await screen.findByRole("dialog", { name: `Badge for ${next!.holder.firstName} ${next!.holder.lastName}` });
});

test("while the next guest is looked for, nobody is let in on the check-in of the one before", async () => {
  const { world, hold } = await openScreen("/event/101/management/desks?view=registration");
  const [ticket, next, last] = ticketsOf(world);
  await scan(SCAN, ticket!.id);
  await screen.findByText(`${ticket!.holder.firstName} ${ticket!.holder.lastName} is checked in`);
  // Keeps the second guest's search waiting, so the screen can be looked at while nothing is known
  // about them yet.
  const release = hold(`search=${next!.id}`);
  await scan(SCAN, next!.id);
  await waitFor(() => expect(screen.queryByText("Checked in")).toBeNull());
  // Set before the search is let go, because the check-in follows its answer at once and would
  // otherwise slip through.
  const releaseCheckIn = hold("registration/check-in");
  release();
  await screen.findByText("Not checked in");

  // Nor once its answer comes late.
  hold(`search=${last!.id}`);
  // This search is left waiting, so the second guest's check-in is answered after another search
  // has begun.
  await scan(SCAN, last!.id);
  releaseCheckIn();
  // The badge record proves that the late check-in has been answered and has gone on to print.
  // Only then does the missing banner mean anything.
  await waitFor(() => expect(printsOf(world, next!.id)).toHaveLength(1));
  expect(screen.queryByText(/is checked in$/)).toBeNull();
});

test("guests of one name are told apart by their ticket or email address, and read out", async () => {
  const { world } = await openScreen("/event/101/management/desks?view=registration");
  const [one, other] = ticketsOf(world) as [Item, Item];
  // Changes the holders in the world itself, so that two tickets have the same name.
  for (const { holder } of [one, other]) Object.assign(holder, { firstName: "Zenobia", lastName: "Quill" });
  const hint = "Several tickets have this name. Scan the guest's ticket, or enter their email address.";
  await scan(SCAN, "zenobia quill");
  await screen.findByText(hint);
  // The names of all cards found, joined into one announcement for screen readers.
  await screen.findByText("Zenobia Quill, Zenobia Quill");
  // An email address isn't a search by name, so the hint goes even though the names are still
  // equal.
  await scan(SCAN, one.holder.email);
  await waitFor(() => expect(screen.queryByText(hint)).toBeNull());
});

test("a name that couldn't be looked up doesn't leave the guest before to be checked in", async () => {
  const { world, failNext } = await openScreen("/event/101/management/desks?view=registration");
  const [{ holder }] = ticketsOf(world) as [Item];
  await scan(SCAN, `${holder.firstName} ${holder.lastName}`);
  await screen.findAllByRole("button", { name: `Check in: ${holder.firstName} ${holder.lastName}` });
  // Two failures are lined up, so one repeated request would fail as well.
  failNext("search=Somebody", { status: 0, times: 2 });
  await scan(SCAN, "Somebody else");
  await screen.findByText("That did not work");
  // The first guest's card goes when the next search starts, not when it succeeds.
  expect(screen.queryByRole("button", { name: /^Check in:/ })).toBeNull();
});

test("a guest finds their tickets by email at a kiosk, and the next sees nothing of them", async () => {
  // The clock also moves on with real time, so that waiting for elements works while the test can
  // still jump ahead.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const print = vi.fn();
  vi.spyOn(HTMLIFrameElement.prototype, "contentWindow", "get").mockReturnValue({ print } as unknown as Window);
  const { world } = await openScreen("/desk/demo-kiosk", { as: "visitor" });
  const countOf = (address: string) => ticketsOf(world).filter(({ holder }) => holder.email === address).length;
  // Picks a guest with exactly two valid tickets under one address, which the two rounds below use
  // up.
  const { email, firstName, lastName } = ticketsOf(world).find(({ holder }) => countOf(holder.email) === 2)!.holder;
  // A code that belongs to no ticket leaves a failure on the screen. It must be gone once the
  // guest goes on by email.
  await scan("Scan the code on your ticket", "torn");
  await screen.findByText("That did not work");
  await fill({ "Or enter your email address": email });
  await press("Send me a code");
  await fill({ "Enter the six numbers we emailed you": "000000" });
  expect(screen.queryByText("That did not work")).toBeNull();
  await press("Find my tickets");
  await screen.findByText("That code is not right. Check the email and try again.");
  await fill({ "Enter the six numbers we emailed you": lastMessageTo(world, email)!.code! });
  await press("Find my tickets");
  for (const step of ["first", "last"]) {
    const [ticket] = await screen.findAllByRole("button", { name: /· Print badge/ });
    await userEvent.click(ticket!);
    await screen.findByText("Your badge is printing");
    if (step === "last") break;
    // After 50 seconds the kiosk must still offer this guest their other ticket.
    await act(() => vi.advanceTimersByTimeAsync(50_000));
    await press("Print another badge");
  }
  // Both badges are printed, so there is nothing left to offer.
  expect(screen.queryByText("Print another badge")).toBeNull();
  await waitFor(() => expect(print).toHaveBeenCalledTimes(2));
  expect(badgePrints(world).all()).toMatchObject([{ channel: "kiosk" }, { channel: "kiosk" }]);
  await press("Start again");
  expect(await screen.findByLabelText("Or enter your email address")).toHaveProperty("value", "");
  // The name must be gone from the whole page, not just from the field.
  expect(document.body.textContent).not.toContain(`${firstName} ${lastName}`);
  vi.useRealTimers();
});

test("a guest whose badge lost its answer gets it at a kiosk that was started again", async () => {
  const { world, failNext } = await openScreen("/desk/demo-kiosk", { as: "visitor" });
  const [ticket] = ticketsOf(world);
  // The badge is recorded but the kiosk doesn't hear of it.
  failNext("kiosk/scan", { status: 0, isCarriedOut: true });
  await scan("Scan the code on your ticket", ticket!.id);
  await screen.findByText("That did not work");
  await press("Start again");
  await scan("Scan the code on your ticket", ticket!.id);
  await screen.findByText("Your badge is printing");
  // One record after two scans: the second scan got the badge already made instead of a new one.
  expect(printsOf(world, ticket!.id)).toEqual([null]);
});

test("a kiosk waits for the emailed code, and goes on at once when the next guest scans a ticket", async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const { world } = await openScreen("/desk/demo-kiosk", { as: "visitor" });
  const [{ holder, id }] = ticketsOf(world) as [Item];
  await fill({ "Or enter your email address": holder.email });
  await press("Send me a code");
  const code = await screen.findByLabelText(/^Enter the six numbers we emailed you/);
  // Four minutes is time for an email to arrive. The kiosk must still be on the code step
  // afterwards.
  await act(() => vi.advanceTimersByTimeAsync(4 * 60_000));
  // A handheld scanner types into whatever has the focus.
  await userEvent.type(code, `${id}{Enter}`, { delay: null });
  await screen.findByText("Your badge is printing");
  vi.useRealTimers();
});

test("a kiosk forgets an email address that was typed and never sent", async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  await openScreen("/desk/demo-kiosk", { as: "visitor" });
  await fill({ "Or enter your email address": "zoe@letters.example" });
  // An address that was only typed is cleared within about a minute, unlike the wait for a code
  // that was sent.
  await act(() => vi.advanceTimersByTimeAsync(61_000));
  expect(await screen.findByLabelText("Or enter your email address")).toHaveProperty("value", "");
  vi.useRealTimers();
});

test("a desk that stays open sends nobody to buy once sales have ended", async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const { world } = await openScreen("/desk/demo-registration", { as: "visitor" });
  await screen.findByText(/scan this to open the event page and buy/);
  // Sales end while the page is already open, so only a later request can bring the change.
  world.events.change("101", { salesEndDate: "2026-01-01 03:00:00" });
  // Just past the 60 seconds after which `RegistrationLinkBody` asks for its settings again.
  await act(() => vi.advanceTimersByTimeAsync(61_000));
  await screen.findByText("There are no tickets to buy online right now.");
  vi.useRealTimers();
});
