/*
 * Plays the auto-replies through the whole app: fans act on the simulated network, the signed-in
 * client works as the brand, and the outcome is read from messages, links and API answers. Each
 * test starts with its own signIn and then uses act for what a fan does and messagesTo for what
 * came back. The tests lean on the seeded auto-replies by number, so the order of the seeds in
 * workflows.ts matters here.
 */
import { expect, test } from "vitest";
import { lastMessageTo } from "../../outside/messages.ts";
import { supportThreads } from "../../messaging/support/threads.ts";
import { signIn, type Client } from "../../test-client.ts";
import { ticketTypes } from "../../tickets/inventory.ts";
import { conversations } from "../network/conversations.ts";
import { fans } from "../network/fans.ts";
import { salesThrough } from "../network/links.ts";
import { posts } from "../network/posts.ts";
import { workflows } from "./workflows.ts";

/**
 * Brand 10 is the one that the seeded auto-replies belong to.
 */
const FLOWS = "brand/10/social/workflows";

/**
 * Does one thing as a fan on the simulated network, then moves the world's clock on by 5000, so
 * that consecutive actions in a test don't share a time.
 */
async function act({ app, world }: Client, fan: string, fields: Record<string, string>) {
  await app.request(`/_outside/social/1?fan=${fan}`, { method: "POST", body: new URLSearchParams(fields) });
  world.clock.advance(5000);
}

/** What a fan was sent, from the first on. */
function messagesTo({ world }: Client, username: string): string[] {
  // An unknown username leaves fan undefined; its id then becomes NaN, which equals no
  // social_user_id, and the result is an empty list instead of an error.
  const [fan] = fans(world).all((each) => each.username === username);
  const [own] = conversations(world).all(({ social_user_id }) => social_user_id === Number(fan?.id));
  // A conversation and its support thread share one id, which is how the notes are reached from
  // the fan.
  const notes = own ? supportThreads(world).find(own.id)!.notes : [];
  return notes.filter(({ author_role }) => author_role !== "visitor").map(({ content }) => content);
}

test("a comment with a trigger word brings the ticket link once, and nothing while the auto-reply is paused", async () => {
  const api = signIn();
  // The count before the purchase, because the auto-reply may already have seeded sales; the check
  // further down looks at the difference.
  const { tickets } = (await api.get(`${FLOWS}/1`)).data.results;
  await act(api, "robin.new", { act: "comment", post: "1", text: "Tickets, please!" });
  await act(api, "robin.new", { act: "comment", post: "1", text: "tickets" });
  const [message, ...more] = messagesTo(api, "robin.new");
  expect(more).toEqual([]);
  // The message holds a short link. Requesting it answers with a redirect, whose Location is the
  // shop address to buy at.
  const link = /\/_outside\/s\/\d+/.exec(message!)![0];
  const shop = (await api.app.request(link)).headers.get("Location")!;
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "2" });
  await api.app.request(shop, { method: "POST", body });
  const { results, stats, lock_version } = (await api.get(`${FLOWS}/1`)).data;
  expect(results.tickets).toBe(tickets + 2);
  // There are 34 seeded runs for this auto-reply, and only Robin's first comment adds one. The
  // repeated comment counts for nothing.
  expect(stats.runs).toBe(35);

  await api.patch(`${FLOWS}/1`, { status: "paused", lock_version });
  // A different fan is needed here: Robin has had the one reply already and would get nothing even
  // from an active auto-reply.
  await act(api, "kim.new", { act: "comment", post: "1", text: "tickets" });
  expect(messagesTo(api, "kim.new")).toEqual([]);
});

test("below an event's post, fans get that event's tickets, and none of another's on asking again", async () => {
  const api = signIn();
  // The id is left out so that create gives the copy a number of its own instead of the existing
  // "1".
  const { id: _, ...first } = workflows(api.world).find("1")!;
  const next = { ...first, action_config: { ...first.action_config, event_id: 102 } };
  workflows(api.world).create(next);
  const action_config = { ...next.action_config, message_template: "The balcony is yours: {link}" };
  workflows(api.world).create({
    ...next,
    trigger_config: { ...next.trigger_config, words: ["balcony"] },
    action_config,
  });
  const postAbout = (eventId: number) =>
    posts(api.world).all(({ event_id, account_id }) => event_id === eventId && account_id === first.account_id)[0]!.id;
  // Asking twice below the post about event 102 and once below that about 101 should bring two
  // messages, one for each event.
  for (const eventId of [102, 102, 101])
    await act(api, "robin.new", { act: "comment", post: postAbout(eventId), text: "Tickets please" });
  // This text contains both "tickets" and "balcony". Robin has already had event 102's ticket
  // reply, so the balcony one has to answer in its place.
  await act(api, "robin.new", { act: "comment", post: postAbout(102), text: "Balcony tickets?" });
  expect(messagesTo(api, "robin.new")).toEqual([
    expect.stringContaining("tickets for The Velvet Foxes"),
    expect.stringContaining("tickets for Winter Lights"),
    expect.stringContaining("The balcony is yours"),
  ]);
});

test("who asks for tickets before their sale gets the link on asking again", async () => {
  const api = signIn();
  // change returns the stored row itself, so setting the status on it further down is enough to
  // publish the event again.
  const event = api.world.events.change("101", { status: "unpublished" });
  await act(api, "robin.new", { act: "comment", post: "1", text: "tickets" });
  event.status = "published";
  // Three requests in all, but two messages: the answer before the sale must not use up the fan's
  // one reply, while the link does.
  for (const text of ["tickets?", "Tickets!"]) await act(api, "robin.new", { act: "comment", post: "1", text });
  expect(messagesTo(api, "robin.new")).toEqual([
    expect.stringContaining("aren't on sale yet"),
    expect.stringContaining("/_outside/s/"),
  ]);
});

test("who has to follow first gets the ticket link on following", async () => {
  const api = signIn();
  const { action_config } = (await api.get(`${FLOWS}/1`)).data;
  // The existing settings are spread in so that the event and the message texts are sent along
  // with the new condition.
  await api.patch(`${FLOWS}/1`, { action_config: { ...action_config, require_follow: true } });
  await act(api, "robin.new", { act: "comment", post: "1", text: "tickets" });
  // No second comment follows; the follow alone has to bring the link that was asked for earlier.
  await act(api, "robin.new", { act: "follow" });
  const [asked, link] = messagesTo(api, "robin.new");
  expect(asked).toContain("Follow us first");
  expect(link).toContain("/_outside/s/");
});

test("an auto-reply that outlives its event invites nobody to a cancelled one", async () => {
  const api = signIn();
  const { trigger_config } = (await api.get(`${FLOWS}/2`)).data;
  // This seed leaves ends_with_event at its default of true, so it has to be switched off for the
  // auto-reply to go on after its event.
  await api.patch(`${FLOWS}/2`, { trigger_config: { ...trigger_config, ends_with_event: false } });
  await api.post("events/102/cancel");
  await act(api, "robin.new", { act: "message", text: "Foxes!" });
  expect(messagesTo(api, "robin.new")).toEqual(["The Velvet Foxes is cancelled."]);
  // The texts are complete on purpose: empty ones are refused with 422 as well, and the test would
  // then pass without reaching the check for a cancelled event.
  const launch = { email_subject: "Your invitation", email_body: "Come!", dm_message: "Here it is: {link}" };
  expect((await api.post(`${FLOWS}/2/launch`, launch)).status).toBe(422);
});

test("a paused presale asks nobody for an email address", async () => {
  const api = signIn();
  await act(api, "robin.new", { act: "message", text: "Foxes!" });
  await api.patch(`${FLOWS}/2`, { status: "paused", lock_version: 1 });
  await act(api, "robin.new", { act: "follow" });
  // The one message is the answer to "Foxes!" from before the pause; following afterwards must not
  // add the question for an address.
  expect(messagesTo(api, "robin.new")).toHaveLength(1);
});

test("a fan on one presale's list joins the next one's by following and naming an address", async () => {
  const api = signIn();
  // A second presale that differs from the seeded one only in its trigger word and its id.
  const { id: _, ...first } = workflows(api.world).find("2")!;
  const trigger_config = { ...first.trigger_config, words: ["winter"] };
  const { id } = workflows(api.world).create({ ...first, trigger_config });
  const listsOf = async (username: string) =>
    Promise.all(
      ["2", id].map(async (flow) => {
        // Sign-ups come 25 to a page by default, so a larger page is asked for to keep Robin from
        // falling outside it.
        const { items } = (await api.get(`${FLOWS}/${flow}/signups?per_page=100`)).data;
        const own = items.find((each: { username: string }) => each.username === username);
        return own && [own.status, own.email];
      }),
    );
  // Both presales now wait for the same follow. The follow and the address after it should go to
  // the one asked for last, Winter, and leave Foxes waiting.
  for (const text of ["Foxes!", "Winter!"]) await act(api, "robin.new", { act: "message", text });
  await act(api, "robin.new", { act: "follow" });
  await act(api, "robin.new", { act: "message", text: "robin@post.example" });
  expect(await listsOf("robin.new")).toEqual([
    ["awaiting_follow", null],
    ["ready", "robin@post.example"],
  ]);
  // Robin follows by now, so asking for Foxes again should lead straight to an address. That
  // address belongs to Foxes alone, and the one given for Winter has to stay.
  await act(api, "robin.new", { act: "message", text: "Foxes, too!" });
  await act(api, "robin.new", { act: "message", text: "robin@home.example" });
  expect(await listsOf("robin.new")).toEqual([
    ["ready", "robin@home.example"],
    ["ready", "robin@post.example"],
  ]);
});

test("a presale leads a fan from the sign-up to an invitation and a purchase, and invites once", async () => {
  const api = signIn();
  await act(api, "robin.new", { act: "message", text: "Foxes!" });
  await act(api, "robin.new", { act: "follow" });
  await act(api, "robin.new", { act: "message", text: "robin@post.example" });
  const statusOfRobin = async () => {
    const { items } = (await api.get(`${FLOWS}/2/signups`)).data;
    return items.find(({ username }: { username: string }) => username === "robin.new")?.status;
  };
  expect(await statusOfRobin()).toBe("ready");
  const texts = { email_subject: "Your invitation", email_body: "Come!", dm_message: "Here it is: {link}" };
  const launch = { ...texts, ticket_type_ids: [223] };
  // A hidden ticket type shows that the invitation opens what the shop otherwise keeps out of
  // sight.
  Object.assign(ticketTypes(api.world).find("223")!, { flagHidden: true, hidingOption: "always_hidden" });
  // With the same key the repeated launch is answered with 200 as well. Without it, it would find
  // nobody ready any more and be refused with 422.
  const key = { "Idempotency-Key": "once" };
  const answers = [await api.post(`${FLOWS}/2/launch`, launch, key), await api.post(`${FLOWS}/2/launch`, launch, key)];
  expect(answers.map(({ status }) => status)).toEqual([200, 200]);
  expect(messagesTo(api, "robin.new").filter((text) => text.startsWith("Here it is"))).toHaveLength(1);
  expect(await statusOfRobin()).toBe("invited");

  const { link } = lastMessageTo(api.world, "robin@post.example")!;
  const shop = (await api.app.request(link!.path)).headers.get("Location")!;
  expect(await (await api.app.request(shop)).text()).toContain("Soundcheck Package");
  // Tries to buy two tickets of one type through the invitation and returns the page's text, where
  // a refusal can be read.
  const buy = async (typeId: string) => {
    const body = new URLSearchParams({ email: "robin@post.example", [`tickets-${typeId}`]: "2" });
    return (await api.app.request(shop, { method: "POST", body })).text();
  };
  // Type 221 was not among the launched ticket types. The refused attempt must not use up the
  // invitation, as the purchase of 223 right after it still has to work.
  expect(await buy("221")).toContain("This invitation is for other tickets");
  await buy("223");
  // Nothing writes this status to the sign-up; it follows from the order that came through Robin's
  // link.
  expect(await statusOfRobin()).toBe("purchased");
  expect(await buy("223")).toContain("This invitation is used up");
});

test("an auto-reply with an invitation lets its fan into an event that sells by invitation only", async () => {
  const api = signIn();
  api.world.events.find("101")!.flagInvitationsOnly = true;
  // This auto-reply is seeded as paused, so it has to be switched on first. It has no trigger
  // words, and the story reply below sets it off with an ordinary question.
  await api.patch(`${FLOWS}/3`, { status: "active", lock_version: 1 });
  await act(api, "robin.new", { act: "story_reply", text: "Can I come?" });
  const link = /\/_outside\/s\/\d+/.exec(messagesTo(api, "robin.new")[0]!)![0];
  const shop = (await api.app.request(link)).headers.get("Location")!;
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "1" });
  expect((await api.app.request(shop, { method: "POST", body })).status).toBe(303);
  const { data: links } = await api.get("101/get-invitations");
  // The newest invitation is the last in the list, and its description names the fan for whom
  // inviteFan made it.
  expect(links.at(-1)).toMatchObject({ description: "@robin.new", maxUses: 1 });
});

test("an approved suggestion answers fans, until it is taken back", async () => {
  const api = signIn();
  const { items } = (await api.get("brand/10/social/assistant/suggestions?kind=flow&status=pending")).data;
  const path = `brand/10/social/assistant/suggestions/${items[0].id}`;
  const count = async () => (await api.get(FLOWS)).data.total;
  const before = await count();
  await api.post(`${path}/approve`, {});
  // The list starts with the newest, so the auto-reply made by the approval is its first item.
  expect((await api.get(FLOWS)).data.items[0]).toMatchObject({ status: "active", action_type: "send_ticket_link" });
  await api.post(`${path}/undo`, {});
  expect(await count()).toBe(before);
  // Taking back the suggestion must leave the sales of another auto-reply as they were.
  expect(salesThrough(api.world, "workflow:1").tickets).toBeGreaterThan(0);
});
