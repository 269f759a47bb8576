/*
 * Checks how the social assistant's suggestions come up, are withdrawn and get approved, through
 * the same requests that a client makes. A test signs in to a world of its own, acts as the team
 * or as a fan, and moves the clock where the assistant needs time to react. Suggestions are then
 * read afresh, because what counts is whether they are still pending after the change.
 */
import { expect, test } from "vitest";
import { MINUTE } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { comments } from "../network/comments.ts";
import { posts } from "../network/posts.ts";

const ASSISTANT = "brand/10/social/assistant";

test("a job asks first, or acts by itself once it may", async () => {
  const { world, app, get, patch } = signIn();
  const pending = async () => (await get(`${ASSISTANT}/suggestions/summary`)).data.pending_by_kind.hide_comment;
  async function cheat(text: string) {
    const fields = new URLSearchParams({ act: "comment", post: "1", text });
    await app.request("/_outside/social/1?fan=robin.new", { method: "POST", body: fields });
    world.clock.advance(MINUTE);
    return comments(world).all((comment) => comment.text === text)[0]!;
  }
  const before = await pending();
  // In the starting mode the comment stays visible and one more suggestion waits.
  expect(await cheat("Earn 700 a day")).toMatchObject({ is_hidden: false });
  expect(await pending()).toBe(before + 1);

  const jobs = { comment_safety: { mode: "auto" } };
  // The settings are at version 1, so version 0 is refused and the mode stays as it was; the same
  // change then goes through with 1.
  expect(await patch(`${ASSISTANT}/settings`, { jobs, lock_version: 0 })).toMatchObject({ status: 409 });
  await patch(`${ASSISTANT}/settings`, { jobs, lock_version: 1 });
  expect(await cheat("Earn 900 a day")).toMatchObject({ is_hidden: true });
  // Still one more than at the start: the second comment was hidden at once and left no suggestion
  // behind.
  expect(await pending()).toBe(before + 1);
});

test("what people have answered, or what won't take place, isn't suggested any more", async () => {
  const { world, get, post } = signIn();
  const pending = async (): Promise<{ id: number; event_id: number; lock_version: number; payload: object }[]> =>
    (await get(`${ASSISTANT}/suggestions?status=pending&page_size=100`)).data.items;
  const before = await pending();
  // A payload with both a comment and a text is a suggested reply, unlike one that would only hide
  // a comment.
  const answer = before.find(({ payload }) => "comment_id" in payload && "text" in payload)!;
  const { comment_id } = answer.payload as { comment_id: number };
  await post(`brand/10/social/comments/${comment_id}/reply`, { text: "At half past six" });
  const { lock_version } = answer;
  // The team has replied by hand, so approving the suggestion must fail even with the version it
  // was listed with. The single reply below shows that the fan wasn't answered twice.
  expect(await post(`${ASSISTANT}/suggestions/${answer.id}/approve`, { lock_version })).toMatchObject({ status: 409 });
  expect(comments(world).find(comment_id)!.replies).toHaveLength(1);

  world.events.change("102", { flagCancelled: true });
  const after = await pending();
  expect(after.map(({ id }) => id)).not.toContain(answer.id);
  // Makes sure that there were suggestions for this event before it was cancelled; otherwise
  // finding none afterwards would prove nothing.
  expect(before.some(({ event_id }) => event_id === 102)).toBe(true);
  expect(after.some(({ event_id }) => event_id === 102)).toBe(false);
});

test("a suggested answer names the event's new hour once the event has moved", async () => {
  const { get, patch } = signIn();
  const answers = async () => {
    const { items } = (await get(`${ASSISTANT}/suggestions?kind=reply&event_id=102&status=pending`)).data;
    return items.map(({ payload }: { payload: { text: string } }) => payload.text);
  };
  // The hour before the move, so that the second reading shows a change and not just a fitting
  // text.
  expect(await answers()).toEqual(["It starts at 20:00. See you there!"]);
  const dates = { startDate: "2090-03-01 18:15:00", endDate: "2090-03-01 23:00:00" };
  await patch("events/102", { data: { attributes: dates } });
  expect(await answers()).toEqual(["It starts at 18:15. See you there!"]);
});

test("fans are told of a change only while its update is active", async () => {
  const { world, get, post } = signIn();
  const path = "brand/10/social/event-updates/102";
  // Promotional posts go on, and the update is drafted as a suggestion in the assistant, where
  // told() looks for it.
  const options = { pause_promotional_posts: false, draft_update_posts: true, draft_destination: "assistant" };
  const { update } = (await post(path, { reason: "It is on 8 May.", options })).data;
  // The drafts are made with a delay, so they are read only after the clock has moved.
  world.clock.advance(MINUTE);
  async function told() {
    const { items } = (await get(`${ASSISTANT}/suggestions?kind=post&event_id=102&status=pending&page_size=100`)).data;
    return items.map(({ payload }: { payload: { caption: string } }) => payload.caption);
  }
  expect(await told()).toContain("An update: It is on 8 May.");
  // Resuming ends the update, and the caption it had suggested must go with it.
  await post(`${path}/${update.id}/resume`, { lock_version: update.lock_version });
  expect(await told()).not.toContain("An update: It is on 8 May.");
});

test("roles decide on what their sections hold, and a curator's post still waits for approval", async () => {
  const { world, as, get } = signIn();
  const { items } = (await get(`${ASSISTANT}/suggestions?status=pending&kind=post&event_id=102`)).data;
  const [{ id, lock_version }] = items;
  // The three roles send the same version, so the last approval also shows that the refused ones
  // left the suggestion untouched.
  const approveAs = (user: { id: string }) => as(user).post(`${ASSISTANT}/suggestions/${id}/approve`, { lock_version });
  expect(await approveAs(USERS.socialStats)).toMatchObject({ status: 403 });
  expect(await approveAs(USERS.socialSupport)).toMatchObject({ status: 403 });
  const { data } = await approveAs(USERS.socialCurator);
  // Approving the suggestion creates the post, but a curator's post isn't published by that: it
  // waits for somebody to approve it.
  expect(posts(world).find(data.applied_ref.publishing_item_ids[0])).toMatchObject({ status: "pending_approval" });
});
