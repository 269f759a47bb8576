/*
 * Runs campaigns through the API against a seeded world whose clock the tests move by hand. They
 * follow messages from launch to sale, check who is chosen and when, and cover undoing and a lost
 * account. The expected numbers rest on the pace of sending: one step every three seconds, the
 * first of them three seconds after the launch.
 */
import { expect, test } from "vitest";
import { HOUR, SECOND } from "../../clock.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { toApiTime } from "../../times.ts";
import { suggestions } from "../assistant/suggestions.ts";
import { friendGroups } from "../graph/friend-groups.ts";
import { accounts } from "../network/accounts.ts";
import { comments } from "../network/comments.ts";
import { conversations, threadOf } from "../network/conversations.ts";
import { linksOf } from "../network/links.ts";
import { workItems } from "../network/work-items.ts";
import { campaigns } from "./campaigns.ts";

const PATH = "brand/10/social/campaigns";

test("a friend group gets one message each, through a pause, and what they buy comes back to the campaign", async () => {
  const api = signIn();
  const { world, app } = api;
  const [group] = friendGroups(world).all();
  const made = await api.post(PATH, {
    account_id: 1,
    name: "Come with friends",
    campaign_type: "friend_group",
    target_criteria: { group_ids: [Number(group!.id)] },
    message_template: "Hi {first_name}: {link}",
    event_id: 101,
  });
  const { id } = made.data;
  await api.post(`${PATH}/${id}/launch`);
  // Steps fall at 3 and 6 seconds and the next one is due at 9, so exactly two messages are out
  // after 7.
  world.clock.advance(7 * SECOND);
  expect((await api.post(`${PATH}/${id}/pause`)).data).toMatchObject({ status: "paused", sent_count: 2 });
  // The step that was due at 9 seconds falls into this minute and has to end without sending.
  world.clock.advance(60 * SECOND);
  await api.post(`${PATH}/${id}/resume`);
  world.clock.advance(60 * SECOND);
  const done = (await api.get(`${PATH}/${id}`)).data;
  expect(done).toMatchObject({ status: "completed", total_recipients: group!.fanIds.length, orders_count: 0 });
  // Counts the messages with a campaign link in each conversation that a fan of the group has.
  const got = conversations(world)
    .all(({ social_user_id }) => group!.fanIds.includes(social_user_id))
    .map((each) => threadOf(world, each).notes.filter(({ content }) => content.includes("/_outside/s/")).length);
  // A fan who was messaged twice would show as 2, and a conversation that got nothing as 0. Only a
  // row of ones, as long as the sent count, passes.
  expect(got).toEqual(Array.from({ length: done.sent_count }, () => 1));

  const [link] = linksOf(world, `campaign:${id}`);
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "2" });
  // Opening the link comes first and gives the one click. The order then names the same link,
  // which ties the sale to the campaign.
  await app.request(new URL(`/_outside/s/${link!.id}`, world.origin));
  await app.request(shopPathOf(world.events.find("101")!, { social: link!.id }), { method: "POST", body });
  expect((await api.get(`${PATH}/${id}`)).data).toMatchObject({ clicks_count: 1, orders_count: 1 });
  const { items } = (await api.get(`${PATH}/${id}/recipients`)).data;
  // There's one entry, not two: a link that led to an order is listed as a purchase and no longer
  // as a click.
  expect(items).toMatchObject([{ conversion_type: "purchase", currency: "GBP" }]);
});

test("everybody who commented on a post is messaged, except whose comment is hidden by the time it starts", async () => {
  const api = signIn();
  const { world } = api;
  const [first] = comments(world).all(({ account_id }) => account_id === 1);
  const { post_id, social_user_id } = first!;
  const others = new Set(
    comments(world)
      .all((each) => each.post_id === post_id)
      .map((each) => each.social_user_id),
  );
  // The first commenter is kept apart, so the expected counts are `others.size + 1` with that fan
  // and `others.size` without.
  others.delete(social_user_id);
  const made = await api.post(PATH, {
    account_id: 1,
    name: "Thank you",
    campaign_type: "bulk_post",
    target_criteria: { media_id: post_id },
    message_template: "Hi {first_name}",
    scheduled_at: toApiTime(Number(world.now()) + HOUR),
  });
  const countOf = async () => (await api.get(`${PATH}/${made.data.id}`)).data.total_recipients;
  await api.post(`${PATH}/${made.data.id}/launch`);
  expect(await countOf()).toBe(others.size + 1);
  // All of this fan's comments on the post are hidden, since a single visible one would keep the
  // fan among the recipients.
  for (const each of comments(world).all((one) => one.post_id === post_id && one.social_user_id === social_user_id))
    each.is_hidden = true;
  // This passes the scheduled hour. The first step chooses the recipients again, and the hidden
  // comments no longer count.
  world.clock.advance(2 * HOUR);
  expect(await countOf()).toBe(others.size);
});

test("the seed has campaigns of every state, and one that sold tickets", async () => {
  const { items } = (await signIn().get(PATH)).data;
  // Six of the seven states: no seeded campaign is running. The queued one stays queued, because
  // it's scheduled two days ahead.
  expect(new Set(items.map(({ status }: { status: string }) => status)).size).toBe(6);
  expect(items.at(-1).orders_count).toBeGreaterThan(2);
  expect(items.at(-1).clicks_count).toBeGreaterThan(items.at(-1).orders_count);
  expect((await signIn(USERS.socialStats).get(PATH)).status).toBe(403);
});

test("an approved suggestion is sent, and can be taken back until the first fan has it", async () => {
  const api = signIn();
  const [row] = suggestions(api.world).all(({ kind, status }) => kind === "campaign" && status === "pending");
  const act = (name: string) => api.post(`brand/10/social/assistant/suggestions/${row!.id}/${name}`);
  await act("approve");
  // Reads the last row of the table at each call, so every expectation sees the campaign as it
  // stands at that moment.
  const campaign = () => campaigns(api.world).all().at(-1)!;
  expect(campaign()).toMatchObject({ name: "The Velvet Foxes are back", status: "queued" });
  // The clock hasn't moved since the approval, so no fan has the message yet and the undo is
  // accepted.
  await act("undo");
  expect(campaign().status).toBe("cancelled");
  await act("approve");
  api.world.clock.advance(10 * SECOND);
  expect(campaign().recipients[0]!.state).toBe("sent");
  expect((await act("undo")).status).toBe(403);
});

test("a campaign whose account is signed out ends, and asks for somebody's attention", async () => {
  const api = signIn();
  await api.post(`${PATH}/2/launch`);
  // The account is signed out only after the launch, because a launch with an inactive account is
  // refused. The step at 3 seconds then fails all five waiting recipients together.
  accounts(api.world).change("1", { status: "token_expired" });
  api.world.clock.advance(5 * SECOND);
  expect((await api.get(`${PATH}/2`)).data).toMatchObject({ status: "failed", failed_count: 5, sent_count: 0 });
  expect(workItems(api.world).all().at(-1)).toMatchObject({ kind: "campaign_alert", subject_id: 2 });
});
