/*
 * Drives the production screen as a user would, against a local API whose state lives in a
 * `World`. Colleagues and vendors act on that same world through `signIn`, so their changes reach
 * a screen that is already open. Time passes in the world only where a test moves its clock, and
 * failures are set up just before the request they should hit. Most steps wait for a visible text
 * first, because the next press depends on what the last answer has drawn.
 */
import { cleanup, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, onTestFinished, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { noteAbout } from "../../../local-api/workspace/notes.ts";
import { tilesOf } from "../../../local-api/workspace/tiles.ts";
import { World } from "../../../local-api/world.ts";

test("Orin finds caterers; one is written to, quotes, is confirmed, and drops out", async () => {
  const { world } = await openScreen("/event/101/management/production");
  await press("Find vendors");
  const drawer = await screen.findByRole("dialog", { name: "Find vendors" });
  await choose("What do you need?", "Catering");
  await press("Start search", drawer);
  await within(drawer).findByText("is looking for vendors");
  // The search goes by the world's clock, which is moved on by hand. The line before makes sure
  // that the search has begun; moving the clock earlier would leave it still running.
  world.clock.advance(7000);
  await press("Contact Larkfield Kitchen", drawer);
  await fill({ "What do you need from them?": "A hot meal for 40 crew" });
  await press("Draft email");

  // Asking for an expanded button checks that the new thread opens by itself. The element is kept,
  // so that its status can be looked up again after the email has gone.
  const vendor = await screen.findByRole("button", { name: /^Larkfield Kitchen/, expanded: true });
  await screen.findByText(/looking for:\s+A hot meal for 40 crew/);
  await press("Email the vendor");
  await press("Send email", await screen.findByRole("dialog", { name: "Email Larkfield Kitchen" }));
  await within(vendor).findByText("Waiting for the vendor");
  const email = lastMessageTo(world, "hello@larkfield-kitchen.example");
  expect(email?.text).toContain("A hot meal for 40 crew");

  // The vendor's link carries the thread's key after its equals sign: a path ending in `=abc`
  // gives `abc`. It is taken from the email itself, so the test also proves that the link sent out
  // works.
  const thread = email!.link!.path.split("=")[1]!;
  // Speaks as the vendor, by posting the form behind the link in the email. The world is the same
  // one, so the open screen gets to see the answer.
  const answer = (sent: Record<string, string>) =>
    signIn(USERS.owner, world).app.request("/_outside/vendor", {
      method: "POST",
      body: new URLSearchParams({ thread, ...sent }).toString(),
    });
  await answer({ text: "Gladly", price: "640", covers: "40 meals" });
  // One quote is there from the start, as the last test shows with "Quotes (1)"; this vendor's
  // makes two.
  await userEvent.click(await screen.findByRole("tab", { name: "Quotes (2)" }));
  await press(/^Larkfield Kitchen/);
  await screen.findByText("Gladly");
  await press("Accept quote");
  // The first press only asks. The second, inside the dialog, carries it out, since
  // `useVendorActions` wants a confirmation for everything but a letter.
  await press("Accept quote", await findDialog());
  await screen.findByText("Larkfield Kitchen is confirmed");
  await screen.findByRole("tab", { name: "Closed (2)" });

  // Nobody may miss that they don't come after all.
  const waiting = () => tilesOf(world, "101").production!.needs_attention;
  // Counted before the vendor drops out, so that the check is for one more and doesn't depend on
  // what else is waiting. `waiting` reads the tile anew at each call.
  const before = waiting();
  await answer({ text: "Our cook is ill", lost: "1" });
  // Waiting for the tab makes sure that the screen has caught up with the vendor's message.
  await screen.findByRole("tab", { name: "In flight (2)" });
  expect(waiting()).toBe(before + 1);
});

test("a lost answer makes no second vendor, and no second email", async () => {
  const { world, failNext } = await openScreen("/event/101/management/production");
  // The server does the work, but the page never hears of it. A plain failure would prove nothing
  // here, as repeating it couldn't create anything twice.
  const lost = { status: 0, isCarriedOut: true } as const;
  await press("Find vendors");
  const drawer = await findDialog();
  await choose("What do you need?", "Catering");
  await press("Start search", drawer);
  await within(drawer).findByText("is looking for vendors");
  world.clock.advance(7000);
  await press("Contact Larkfield Kitchen", drawer);
  await fill({ "What do you need from them?": "Soup" });
  // Only the next matching request loses its answer, so the second press of the same button gets
  // through.
  failNext("POST /api/event/101/vendor-threads", lost);
  await press("Draft email");
  await screen.findByText(/We got no answer/);
  await press("Draft email");
  // One thread was in flight before, and the new one makes two. A repeated request taken for a new
  // one would make three.
  await screen.findByRole("tab", { name: "In flight (2)" });

  await press("Email the vendor");
  failNext("/escalate", lost);
  await press("Send email");
  await screen.findByText(/We got no answer/);
  await press("Send email");
  await screen.findByText("The email to Larkfield Kitchen is on its way");
  // Counts what reached the vendor and not what the page sent: two requests went out, and one
  // email may result.
  expect(messagesOf(world).all(({ to }) => to === "hello@larkfield-kitchen.example")).toHaveLength(1);
});

test("whoever writes to a vendor hears that a colleague was quicker, and can write all the same", async () => {
  const { world } = await openScreen("/event/101/management/production");
  await press(/^Fenwick Power/);
  await press("Email the vendor");
  await fill({ Subject: "Power", Message: "A spare too?" });
  const letter = { vendor_email: "hire@fenwick-power.example", subject: "Hello", body: "A cable too?" };
  // The producer writes while the owner's dialog is open, so the thread has changed since the
  // owner read it. It has to happen after the dialog opens and before the owner sends, or there
  // would be no conflict.
  await signIn(USERS.producer, world).post("event/101/vendor-threads/2/escalate", letter);
  await press("Send email");
  await screen.findByText(/^Nothing was sent/);
  // The last message is still the colleague's, which proves that the refused letter wasn't sent.
  // After the second press it is the owner's, with the text typed before the conflict.
  expect(lastMessageTo(world, letter.vendor_email)?.text).toBe("A cable too?");
  await press("Send email");
  await screen.findByText("The email to Fenwick Power is on its way");
  expect(lastMessageTo(world, letter.vendor_email)?.text).toBe("A spare too?");
});

test("a search that fails says why, and another can be started", async () => {
  const { world, user } = await openScreen("/event/101/management/production");
  await press("Find vendors");
  const drawer = await screen.findByRole("dialog", { name: "Find vendors" });
  await choose("What do you need?", "Power");
  await fill({ "Anything else": "Near Atlantis" }, drawer);
  await press("Start search", drawer);
  await within(drawer).findByText("is looking for vendors");
  world.clock.advance(7000);
  await within(drawer).findByText("No search knows this place. Check its name and ask again.");
  await press("New search", drawer);
  await within(drawer).findByRole("form", { name: "Find vendors" });
  await fill({ "Anything else": "Near Bristol" }, drawer);
  // Escape with unsent words in the form asks first. "Stay" must leave both the drawer and the
  // text as they were.
  await user.keyboard("{Escape}");
  await press("Stay");
  // `getByDisplayValue` throws where nothing matches, so this is the check itself.
  within(drawer).getByDisplayValue("Near Bristol");
});

test("an item is renamed where it stands, by Enter, and neither by Escape nor by what the user refuses", async () => {
  const { sent, user } = await openScreen("/event/101/management/production");
  await press("Rename Cable ramp, 1 m");
  // Replaces the whole name and then gives up. That the button can be found under its old name on
  // the next line shows that nothing was kept.
  await user.keyboard("{Control>}a{/Control}Carpet{Escape}");
  await press("Rename Cable ramp, 1 m");
  // Typing goes on at the end of the old name. The trailing space is deliberate: the name saved is
  // "Cable ramp, 1 m wide", without it.
  await user.keyboard(" wide {Enter}");
  await screen.findByRole("button", { name: "Rename Cable ramp, 1 m wide" });
  // Stands for a user who refuses the change when asked. It is removed when the test ends, even if
  // it fails, or later tests would be refused as well.
  window.__ksMayChange = () => Promise.resolve(false);
  onTestFinished(() => void delete window.__ksMayChange);
  await press("Rename Cable ramp, 1 m wide");
  await user.keyboard(" or two{Enter}");
  await screen.findByRole("button", { name: "Rename Cable ramp, 1 m wide" });
  // Three attempts, one request: neither Escape nor the refusal may reach the server.
  expect(sent("PATCH /api/event/101/module-items")).toMatchObject([{ name: "Cable ramp, 1 m wide" }]);
});

test("a new name stays while it is typed, although the one before isn't saved", async () => {
  const { user, hold, failNext } = await openScreen("/event/101/management/production");
  const save = "PATCH /api/event/101/module-items";
  // The first save is held back, so that the second edit can begin before its failure arrives.
  // `answer` lets it go.
  const answer = hold(save);
  failNext(save, { status: 0 });
  await press("Rename Cable ramp, 1 m");
  await user.keyboard(" wide{Enter}");
  await press("Rename Cable ramp, 1 m wide");
  await user.keyboard(" or two");
  answer();
  await screen.findByText(/may have been saved/);
  // Typing goes on after the failure has shown. Had the failure reset the field, " or two" would
  // be missing from the final name.
  await user.keyboard(" m{Enter}");
  await screen.findByRole("button", { name: "Rename Cable ramp, 1 m wide or two m" });
  // Absence has to be waited for, as the message goes only once the later save has succeeded.
  await waitFor(() => expect(screen.queryByText(/may have been saved/)).toBeNull());
});

test("only those who run the event write to vendors", async () => {
  await openScreen("/event/101/management/production", { as: USERS.finance });
  await press(/^Fenwick Power/);
  // Waits for the thread's content first; otherwise the buttons could be missing merely because
  // nothing had loaded yet.
  await screen.findByText("Do you have a silent 60 kVA set?");
  expect(screen.queryByRole("button", { name: "Email the vendor" })).toBeNull();
  expect(screen.queryByRole("button", { name: "Find vendors" })).toBeNull();
});

test("what Orin drafted for a vendor names the day to which the event has moved since", async () => {
  const { world, post, get } = signIn();
  const wanted = { vendor_name: "Larkfield Events", vendor_category: "toilets", request_summary: "Six toilets" };
  const { data } = await post("event/101/vendor-threads", wanted);
  // The event moves after the draft was asked for, so the draft read next must take its dates from
  // the event as it is now. In the pattern, `\s` also matches no-break and thin spaces.
  world.events.change("101", { startDate: "2099-05-01 19:00:00", endDate: "2099-05-03 23:00:00" });
  const thread = await get(`event/101/vendor-threads/${data.id}`);
  expect(thread.data.draft.body).toMatch(/1\s–\s3 May 2099/);
});

test("a task that Orin suggests is among the activity, and can't be done before somebody accepts it", async () => {
  await openScreen("/event/101/management/production");
  const entry = (await screen.findByText("Send the caterer the final head count")).closest("li")!;
  within(entry).getByText(/^Orin suggests:/);
  within(entry).getByRole("link");
  expect(within(entry).queryByRole("button")).toBeNull();
});

test("the crew reads neither what the organisers note about them and about money, nor what a vendor asks for", async () => {
  const world = new World();
  noteAbout(world, "101", ["crew", "1"], "Don't book him again");
  await signIn(USERS.owner, world).post("event/101/notes", {
    body: "Owes us a deposit",
    module: "finance",
    subject_kind: "artist",
    subject_id: "1",
  });
  // Opens the same quote in the same world for either user, so that only their role differs. Its
  // last line waits for text that both may read, which keeps the checks for absence from passing
  // too early.
  const openQuote = async (as: { email: string }) => {
    await openScreen("/event/101/management/production", { as, world });
    await userEvent.click(await screen.findByRole("tab", { name: "Quotes (1)" }));
    await press(/^Harbour Stewards/);
    await screen.findAllByText(/The yard takes one lorry at a time/);
  };
  const secrets = [/Don't book him again/, /Owes us a deposit/, /£1,180/];
  await openQuote(USERS.crew);
  for (const secret of secrets) expect(screen.queryByText(secret)).toBeNull();
  // Takes the first screen away, or the second search would run over both. The producer's turn
  // proves that the three texts can be found at all.
  cleanup();
  await openQuote(USERS.producer);
  for (const secret of secrets) expect((await screen.findAllByText(secret)).length).toBeGreaterThan(0);
});
