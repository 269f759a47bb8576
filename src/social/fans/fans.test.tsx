/*
 * Checks fans and customer suggestions at three levels: the parsers and query builders of
 * `fans.ts` directly, the fans page through `openScreen`, and the bare server answers through a
 * signed-in test client. The page tests act as a user would and then count the rows of
 * `fans(world)` that have a `customer_id`, so they prove what was stored and not just what the
 * screen says. Each waits for a text, a button or an address before its next step, because the
 * page changes after answers arrive.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { parse } from "@/kernel/api/record";
import { expect, onTestFinished, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { fans } from "../../../local-api/social/network/fans.ts";
import { bestSuggestion, FanMatchSuggestion, SocialFan, suggestedCustomersQuery } from "./fans";

const PAGE = "/brand/10/social/fans";

// Each pair is what the server sends and what has to come out. A confidence of 1.7 is cut to 1 and
// "abc" counts as 0. In the last row the customer's 3 orders win over the suggestion's own count
// of 0, which also makes a ticket buyer of them.
test.each([
  [
    { customer_id: 3, confidence: 1.7 },
    { confidence: 1, isTicketBuyer: false },
  ],
  [{ customer_id: 3, confidence: "abc" }, { confidence: 0 }],
  [
    { customer_id: 3, ticket_order_count: 0, customer: { id: 3, orderCount: 3 } },
    { ticketOrderCount: 3, isTicketBuyer: true },
  ],
])("the suggestion %j is read", (sent, read) => {
  // `toMatchObject` compares just the fields named in the table, so a row can leave out what it
  // isn't about.
  expect(parse(FanMatchSuggestion, sent)).toMatchObject(read);
});

test("unreadable suggestions are left out, and a ticket buyer goes first, also one who is looked up", () => {
  // "phone" is no known reason and 0 is no valid id, so two of the four suggestions drop out
  // without failing the whole fan. The other two give no reason, which is accepted.
  const fan = parse(SocialFan, {
    id: 1,
    suggestions: [{ customer_id: 3, reason: "phone" }, { customer_id: 0 }, { customer_id: 5 }, { customer_id: 7 }],
  });
  expect(fan.suggestions.map(({ customerId }) => customerId)).toEqual([5, 7]);
  // Neither of the two is known as a ticket buyer yet, so the first in the server's order is
  // taken.
  expect(bestSuggestion(fan)?.customerId).toBe(5);
  // Looked up, customer 7 turns out to have 2 orders. That lifts the suggestion's count from 0 to
  // 2 and puts it before customer 5.
  const buyer = { id: 7, firstName: "Ana", lastName: "", email: "", orderCount: 2 };
  expect(bestSuggestion(fan, { 7: buyer })).toMatchObject({ customerId: 7, ticketOrderCount: 2, customer: buyer });
  // The same ids in another order must give the same cache key, or the customers would be fetched
  // again.
  expect(suggestedCustomersQuery("10", [12, 3, 7])).toMatchObject({
    queryKey: suggestedCustomersQuery("10", [7, 12, 3]).queryKey,
  });
});

test("a sweep finds matches, one is accepted, and another customer is chosen by hand", async () => {
  const { world, user } = await openScreen(PAGE);
  await press("Find matches");
  await screen.findByText(/comparing your fans/);
  await waitFor(() => expect(location.search).toBe("?show=suggestions"));
  // Counted before the clock moves, since the page may already offer suggestions that this sweep
  // didn't find.
  const before = (await screen.findAllByRole("button", { name: /^Link/ })).length;
  // Moves the test server's own clock by 30 seconds; the page learns of the new matches by itself,
  // which the next line waits for.
  world.clock.advance(30_000);
  await waitFor(() => expect(screen.getAllByRole("button", { name: /^Link/ }).length).toBeGreaterThan(before));

  // Reads the stored rows afresh on each call, so the same function serves before and after a
  // change.
  const linkedCount = () => fans(world).all(({ customer_id }) => customer_id !== null).length;
  const linked = linkedCount();
  await user.click(screen.getAllByRole("button", { name: /^Link/ })[0]!);
  await screen.findByText("Fan linked to the customer");
  expect(linkedCount()).toBe(linked + 1);

  await user.click((await screen.findAllByRole("button", { name: /More actions/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Find the customer" }));
  const dialog = await findDialog();
  await fill({ "Search by name or email": "a" }, dialog);
  // A search for a single letter must show neither the message for no results nor the one for a
  // failure.
  expect(within(dialog).queryByText(/No customer|couldn't/)).toBeNull();
  await fill({ "Search by name or email": "smith" }, dialog);
  await user.click((await within(dialog).findAllByRole("button", { name: /Smith/ }))[0]!);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // One fan was linked by the suggestion and one by hand, hence two more than at the start.
  expect(linkedCount()).toBe(linked + 2);
});

test("fans ticked on two pages are linked together", async () => {
  // With `size=1` each page holds one fan, so two ticks have to come from two pages.
  const { world, user } = await openScreen(`${PAGE}?show=suggestions&size=1`);
  const linkedCount = () => fans(world).all(({ customer_id }) => customer_id !== null).length;
  const linked = linkedCount();
  const tick = async () => user.click((await screen.findAllByRole("checkbox")).at(-1)!);
  await tick();
  await screen.findByText("1 fan chosen");
  await press("Next page");
  // The second page has to be on the screen before the next tick. Otherwise the click could land
  // on the first fan's box again and untick it.
  await waitFor(() => expect(screen.queryByRole("checkbox", { checked: true })).toBeNull());
  await tick();
  // A count of 2 shows that the first choice outlives the change of page.
  await screen.findByText("2 fans chosen");
  await press("Link to the suggested customers");
  // The button in the dialog has the same label as the one that opens it, so the search is limited
  // to the dialog.
  await press("Link to the suggested customers", await findDialog());
  await screen.findByText("2 fans linked");
  expect(linkedCount()).toBe(linked + 2);
});

test("a ticked fan whose customer is chosen by hand isn't linked to the suggested one later", async () => {
  const { world, user } = await openScreen(`${PAGE}?show=suggestions`);
  const linked = () => fans(world).all(({ customer_id }) => customer_id !== null);
  const before = linked();
  // Ticks the last two boxes, and the menu opened next is the last one too, so the fan linked by
  // hand is one of those ticked.
  for (const box of (await screen.findAllByRole("checkbox")).slice(-2)) await user.click(box);
  await user.click(screen.getAllByRole("button", { name: /More actions/ }).at(-1)!);
  await user.click(await screen.findByRole("menuitem", { name: "Find the customer" }));
  const dialog = await findDialog();
  await fill({ "Search by name or email": "smith" }, dialog);
  await user.click((await within(dialog).findAllByRole("button", { name: /Smith/ }))[0]!);
  await screen.findByText("Fan linked to the customer");
  // `before` holds the fans that were linked at the start, so the one row missing from it is the
  // fan just linked by hand.
  const [byHand] = linked().filter((fan) => !before.includes(fan));
  const chosen = byHand!.customer_id;
  // The choice falls from two fans to one: linking by hand takes that fan out of it, and the later
  // bulk link covers just the other.
  await screen.findByText("1 fan chosen");
  await press("Link to the suggested customers");
  await press("Link to the suggested customers", await findDialog());
  await screen.findByText("1 fan linked");
  expect(byHand!.customer_id).toBe(chosen);
});

test("the wait for a sweep ends, also when the server tells of no changes", async () => {
  await openScreen(PAGE);
  // Faked after the page has opened, and limited to the two timeout functions. `shouldAdvanceTime`
  // lets the fake clock follow real time, so that the `findBy` waits still run.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  // Gives the real timers back even if an assertion fails, so that later tests don't inherit the
  // fake ones.
  onTestFinished(() => void vi.useRealTimers());
  await press("Find matches");
  await screen.findByText(/comparing your fans/);
  // As long as `WATCH_MS` in `useMatchSweep.ts`; a longer wait there needs a longer one here.
  await vi.advanceTimersByTimeAsync(120_000);
  await screen.findByText(/takes longer than usual/);
});

test("the server names customers only to those who have them", async () => {
  const api = signIn(USERS.socialStats);
  // All three must answer with 200: a user without the right to customers still reads fans and
  // stories, with the customer parts left out.
  const answers = [
    await api.get("brand/10/social/fans?linked=1"),
    await api.get("brand/10/social/fans"),
    await api.get("brand/10/social/users/6/story"),
  ];
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  // The filter itself would tell who is linked, so it has to come back empty for this user.
  expect(answers[0]!.data.items).toEqual([]);
  // Searches the whole answers as text, so a customer field is noticed at any depth. The last
  // alternative catches e-mail addresses of the `.example` domain.
  expect(JSON.stringify(answers.map(({ data }) => data))).not.toMatch(
    /customer_id|"customer"|suggestions|@\w+\.example/,
  );
  // Linking and sweeping are refused by the server itself, whatever the page may offer.
  expect((await api.post("brand/10/social/users/6/link-customer", { customer_id: 500_001 })).status).toBe(403);
  expect((await api.post("brand/10/social/fans/match-run")).status).toBe(403);
});
