/*
 * Tests the social section from the outside: most cases sign in, send requests as a fan or a user
 * would, and then read the tables of that world. They cover the seed, the chain from a fan's act
 * to its listeners, automatic answers, spending and sales through links, and what each role may
 * see. Expected values lean on the seed, such as account 1, post 1 and event 101, so a change
 * there can break them.
 */
import { expect, test } from "vitest";
import { shopPathOf } from "../../outside/checkout.ts";
import { supportThreads } from "../../messaging/support/threads.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { activities } from "./activity.ts";
import { conversations } from "./conversations.ts";
import { listenToFans } from "./fan-acts.ts";
import { fans, ordersOfFan, spentBy } from "./fans.ts";
import { salesThrough } from "./links.ts";
import { posts } from "./posts.ts";
import { revisionsOf } from "./revisions.ts";
import { WORK_PRIORITIES, workItems } from "./work-items.ts";

// Guards the variety of the seed: each work priority must occur among the open items, and posts
// must show ten different states.
test("the seed holds all that the sections are for", () => {
  const { world } = signIn();
  const open = workItems(world).all(({ status }) => status === "open");
  expect(open.length).toBeGreaterThan(50);
  expect(new Set(open.map(({ priority }) => priority)).size).toBe(WORK_PRIORITIES.length);
  expect(
    new Set(
      posts(world)
        .all()
        .map(({ status }) => status),
    ).size,
  ).toBe(10);
  // Holds only if seeded orders were credited to the post's link, which happens when the links are
  // first filled.
  expect(salesThrough(world, "post:1").tickets).toBeGreaterThan(0);
});

test("what a fan does moves the activity, the work, the conversation and the counters, and its listeners hear of it once", async () => {
  const { world, app } = signIn();
  const heard: string[] = [];
  listenToFans(world, ({ type, text }) => heard.push(`${type}: ${text}`));
  // Copied, so that counters that move later can't change the values to compare with.
  const before = { ...revisionsOf(world, "10") };
  // The fan is named in the query, as the page's own forms do it; fanNamed makes the row if there
  // is none.
  const act = (fields: Record<string, string>) =>
    app.request("/_outside/social/1?fan=robin.new", { method: "POST", body: new URLSearchParams(fields) });

  await act({ act: "comment", post: "1", text: "Still no answer, this is ridiculous" });
  await act({ act: "message", text: "Are dogs allowed?" });
  await act({ act: "message", text: "Hello?" });
  expect(heard).toEqual([
    "comment: Still no answer, this is ridiculous",
    "message: Are dogs allowed?",
    "message: Hello?",
  ]);
  expect(
    activities(world)
      .all()
      .slice(-3)
      .map(({ type }) => type),
  ).toEqual(["comment", "message", "message"]);
  // Three acts leave two items: the second message doesn't add one but puts its text on the
  // conversation's open item, after the comment's.
  const newWork = workItems(world).all().slice(-2);
  expect(newWork.map(({ kind, title }) => [kind, title])).toEqual([
    ["comment", "Still no answer, this is ridiculous"],
    ["dm", "Hello?"],
  ]);
  // A thread and its conversation share one id. Both messages are notes in the same thread.
  const thread = supportThreads(world).find(conversations(world).all().at(-1)!.id)!;
  expect([thread.channel, thread.notes.length]).toEqual(["instagram_dm", 2]);
  // One step for each message; the comment doesn't touch the inbox.
  expect(revisionsOf(world, "10").inbox).toBe(before.inbox + 2);
});

// Only the question that can be answered from a published event closes its work. A complaint, a
// refund or an unpublished event gets the holding answer and stays open for the team, and so does
// a question that the concierge widget answers in its own words.
test.each<[text: string, settings: object, said: string, left: string, status?: string]>([
  ["When is it?", {}, "Winter Lights: Opening Night is on", "done"],
  ["I was charged twice. Please help!", {}, "Our team will get back to you", "open"],
  ["Where is my refund?", {}, "Our team will get back to you", "open"],
  ["When is it?", {}, "Our team will get back to you", "open", "unpublished"],
  ["What is your door policy?", { concierge_widget_id: 1 }, "Our nights are for over-18s", "open"],
])("an account that answers by itself: %s %o", async (text, settings, said, left, status = "published") => {
  const { world, patch, app } = signIn();
  world.events.change("101", { status });
  const inbox_settings = { auto_reply_mode: "auto", event_id_hint: 101, ...settings };
  // Names no bridge_enabled, so the account must keep the one it has: without it writeTo would
  // drop the message and there would be no thread to read.
  await patch("brand/10/social/accounts/1", { inbox_settings });
  const body = new URLSearchParams({ act: "message", text });
  await app.request("/_outside/social/1?fan=robin.new", { method: "POST", body });
  // Lets three seconds pass on the world's clock, so that an answer that comes with a delay is
  // there to be read.
  world.clock.advance(3000);
  const notes = supportThreads(world).find(conversations(world).all().at(-1)!.id)!.notes;
  expect(notes.at(-1)?.content).toContain(said);
  expect(workItems(world).all().at(-1)).toMatchObject({ kind: "dm", status: left, done_by_customer_id: null });
});

test("what a fan has spent in yen counts in the brand's currency", () => {
  const { world } = signIn();
  // A fan with exactly one order, so that changing its currency affects the whole sum.
  const fan = fans(world).all((one) => ordersOfFan(world, one).length === 1)[0]!;
  const [order] = ordersOfFan(world, fan);
  const before = spentBy(world, fan);
  // Changes the row itself, which spentBy reads again. The amount stays the same number but now
  // counts as yen, so it must come to less in the brand's currency.
  order!.currency = "JPY";
  expect([before > 0, spentBy(world, fan) < before]).toEqual([true, true]);
});

test("a purchase through a post's link is the post's", async () => {
  const { world, app } = signIn();
  const { tickets } = salesThrough(world, "post:1");
  // "p1" is the id that the link of post 1 gets when the links are filled. Going straight to the
  // shop with it skips the link's address, so this tests the credit given at checkout and not the
  // tap.
  const shop = shopPathOf(world.events.find("101")!, { social: "p1" });
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "2" });
  await app.request(shop, { method: "POST", body });
  expect(salesThrough(world, "post:1").tickets).toBe(tickets + 2);
});

test("who answers on social media reads its conversations, and no others", async () => {
  const api = signIn(USERS.socialSupport);
  // Fan numbers leave 6 or 7 when divided by 9, so thread 6 is a social conversation and thread 1
  // isn't.
  const statuses = ["6", "1"].map(async (id) => (await api.get(`brand/10/support/threads/${id}`)).status);
  expect(await Promise.all(statuses)).toEqual([200, 403]);
});

test.each([
  ["owner", 200],
  ["support", 403],
  ["socialLimitedStats", 200],
] as const)("the accounts answer the %s with %i", async (user, status) => {
  expect((await signIn(USERS[user]).get("brand/10/social/accounts")).status).toBe(status);
});

test.each([
  ["owner", true],
  ["socialCurator", false],
] as const)("whether the %s learns who has bought tickets: %s", async (user, learns) => {
  const api = signIn(USERS[user]);
  const paths = ["work-items", "comments", "activity"].map((name) => api.get(`brand/10/social/${name}?limit=100`));
  // Looks for a filled value or a true flag anywhere in the answer's text; null, 0 and false don't
  // count. Each of the three lists is checked by itself, so the owner must find something in every
  // one and the curator in none.
  for (const answer of await Promise.all(paths))
    expect(
      /"(value_amount|customer_id)":[1-9]|"(high_value|is_ticket_buyer|is_customer)":true/.test(
        JSON.stringify(answer.body),
      ),
    ).toBe(learns);
});
