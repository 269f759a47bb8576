/*
 * Opens the insights screens by their addresses and works them as a user would, against the data
 * of a local API. Passing `world` on to another `openScreen` lets the second screen meet what the
 * first one left behind. Work that takes the server time is finished by moving the world's clock
 * on, while answers can be held back, made to fail or replaced. `sent` lists the requests, for
 * what the screen alone can't tell.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { printsOf } from "../../../local-api/social/insights/event-report.ts";

const SECOND = 1000;

test("an account shows its figures, and a moment that needs a look can be taken on and settled", async () => {
  await openScreen("/brand/10/social/analytics");
  await screen.findByText("Choose one account to see its posts, its stories and who its fans are.");
  await choose("Account", "Lantern Hall (@lanternhall) · Instagram");
  await screen.findByText("Top cities");
  // A pattern, so that its `source` can be built into the names of both buttons.
  const moment = /Several fans report the same urgent problem/;
  await press(new RegExp(`I'm on it: ${moment.source}`));
  // Settling has to wait until the moment is taken on, or the second press could come while the
  // first write is still under way.
  await waitFor(() => expect(screen.queryByRole("button", { name: /I'm on it: Several/ })).toBeNull());
  await press(new RegExp(`Mark as settled: ${moment.source}`));
  await waitFor(() => expect(screen.queryByText(moment)).toBeNull());
});

test("a hashtag's posts that arrive after the user has typed on aren't shown", async () => {
  const { user, hold, sent } = await openScreen("/brand/10/social/analytics?account_id=1");
  const field = await screen.findByRole("textbox", { name: "Hashtag" });
  // The space makes `toHashtag` give null, so the form objects and no search runs.
  await user.type(field, "two words");
  await press("Search Instagram");
  await screen.findByText("Enter one hashtag, using letters, numbers and underscores only.");
  await user.clear(field);
  await user.type(field, "lanterns");
  // Has to be set before the press. The answer then stays out until the field says "lanterns2027",
  // which no longer matches the search for "lanterns", and its posts are dropped.
  const release = hold("POST /api/brand/10/social/accounts/1/insights/hashtag-media");
  await press("Search Instagram");
  await user.type(field, "2027");
  release();
  await press("Search Instagram");
  await screen.findAllByText("First in the queue!");
  // The & at the end keeps "lanterns2027" from matching, so the empty list is about "lanterns"
  // alone.
  expect(sent(/GET .*hashtag=lanterns&/)).toEqual([]);
});

test("a post's details tell what it sold, and a summary that failed is written again", async () => {
  const { world } = await openScreen("/brand/10/social/posts");
  await screen.findByText("How hot your account is");
  (await screen.findAllByText("A first look at the lantern tunnel."))[0]!.click();
  await within(await findDialog()).findByText(/^Tickets from this post/);
  // The same world, but the dialog now opens straight from the address.
  await openScreen("/brand/10/social/posts?media_id=4", { world });
  const failed = within(await findDialog());
  await failed.findByText("We couldn't sum up this post.");
  await press("Try again", await findDialog());
  await failed.findByText("We're reading the post and its comments…");
  // Stands in for the waiting: the summary gets finished by the world's clock, and the open dialog
  // has to notice.
  world.clock.advance(6 * SECOND);
  await failed.findByText(/^The post reached/);
});

test("what fans say is read on the server, may fail, and is read again on request only", async () => {
  const { world, sent } = await openScreen("/brand/10/social/voice?account_id=5", { as: USERS.socialStats });
  await screen.findByText("We're reading what your fans wrote. This takes a moment.");
  world.clock.advance(7 * SECOND);
  await screen.findByText("We couldn't read your fans' comments.");
  await press("Start again");
  await screen.findByText("We're reading what your fans wrote. This takes a moment.");
  world.clock.advance(7 * SECOND);
  await screen.findByText("No comments yet");
  // Only "Start again" may ask for a retry. The first visit and the reads while waiting go without
  // it.
  expect(sent(/audience-voice.*retry=1/)).toHaveLength(1);

  await choose("Account", "Lantern Hall (@lanternhall) · Instagram");
  await screen.findByText("We're reading what your fans wrote. This takes a moment.");
  world.clock.advance(7 * SECOND);
  await screen.findByText("What they keep asking");
  await openScreen("/brand/10/social/voice?account_id=1&snapshot_id=3", { world });
  await screen.findByText(/^This is how it was on/);
  // Even an address with a snapshot that can't be shown has to offer a way back to the list.
  await openScreen("/brand/10/social/voice?account_id=1&snapshot_id=99", { world });
  await press("Back to the list");
  await screen.findByText("What they keep asking");
});

test("an event's report shows the sources that the platform names", async () => {
  const sales = { tickets: 12, orders: 6, revenue: 24000, currency: "GBP" };
  const event = { event_id: 101, name: "Winter Lights" };
  const open = (by_source: object) =>
    openScreen("/brand/10/social/event-report?event_id=101", {
      // Set up before the screen opens, so that its first request already gets this answer. Only
      // the split by source differs between the calls.
      before: ({ answerWith }) =>
        answerWith(/GET .*event-report\/101\?/, { data: { event, sales: { ...sales, by_source } } }),
    });
  // The two sources make up the 12 tickets, 9 and 3. Presale isn't sent, so it must not get a row,
  // not even one with zero.
  await open({ auto_replies: { ...sales, tickets: 9 }, bio_link: { ...sales, tickets: 3 } });
  await screen.findByRole("row", { name: /^Auto-replies 9/ });
  screen.getByRole("row", { name: /^Bio link 3/ });
  expect(screen.queryByRole("row", { name: /^Presale/ })).toBeNull();
  await open({});
  await screen.findByText("Revenue from social");
  // Looked for only after the revenue has appeared; before that the heading would be absent just
  // because nothing is drawn yet.
  expect(screen.queryByText("Where the sales came from")).toBeNull();
});

test("each print of an event's report is recorded once, and the report is on paper only then", async () => {
  const authorised: boolean[] = [];
  const report = () => document.querySelector(".social-event-report")!;
  // Takes the place of the browser's print dialog: it notes whether the report is marked at that
  // very moment, then reports at once that printing is over.
  vi.stubGlobal("print", () => {
    authorised.push(report().hasAttribute("data-print-authorised"));
    dispatchEvent(new Event("afterprint"));
  });
  const { world, failNext, sent } = await openScreen("/brand/10/social/event-report");
  (await screen.findByRole("link", { name: "Winter Lights: Opening Night" })).click();
  await screen.findByText("Where the sales came from");

  // The server carries the request out, but the page gets no answer and can't know that the print
  // was recorded.
  failNext("print-record", { status: 0, isCarriedOut: true });
  await press("Print report");
  await waitFor(() => expect(sent("print-record")).toHaveLength(1));
  // Without a confirmed record nothing may go to the printer.
  expect(authorised).toEqual([]);
  await press("Print report");
  await waitFor(() => expect(authorised).toEqual([true]));
  expect(report().hasAttribute("data-print-authorised")).toBe(false);
  // The second press repeated the print whose answer was lost, so there is still one record. The
  // next press is a print of its own and makes two.
  expect(printsOf(world, "101")).toHaveLength(1);
  await press("Print report");
  await waitFor(() => expect(printsOf(world, "101")).toHaveLength(2));
});
