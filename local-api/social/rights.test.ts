import { expect, test } from "vitest";
import { DAY } from "../clock.ts";
import { messagesOf } from "../outside/messages.ts";
import { USERS } from "../seed.ts";
import { permissions } from "../teams.ts";
import { signIn } from "../test-client.ts";

const LISTS = {
  work: "work-items",
  inbox: "inbox/threads",
  comments: "comments",
  activity: "activity",
  publish: "publishing/posts",
  posts: "accounts/1/insights/posts",
  voice: "accounts/1/insights/audience-voice",
  workflows: "workflows",
  assistant: "assistant/suggestions",
  fans: "fans",
};

test.each([
  ["owner", Object.keys(LISTS).join(" ")],
  ["socialSupport", "work inbox comments activity voice assistant"],
  ["socialCurator", "work comments activity publish voice assistant"],
  ["socialPromoter", "work voice fans"],
  ["socialStats", "work voice fans"],
  ["socialLimitedStats", "fans"],
  ["support", ""],
] as const)("the %s reads of a brand's social media: %s", async (user, readable) => {
  const api = signIn(USERS[user]);
  const answers = Object.entries(LISTS).map(async ([section, path]) => {
    const { status } = await api.get(`brand/10/social/${path}`);
    return status === 200 ? [section] : status === 403 ? [] : [`${section}: ${status}`];
  });
  expect((await Promise.all(answers)).flat().join(" ")).toBe(readable);
});

test("who has left the team gets no more reports by email", async () => {
  const { world, put } = signIn(USERS.admin);
  const reports = () => messagesOf(world).all(({ subject }) => subject.startsWith("What social media did"));
  await put("brand/10/social/event-report/102/subscription", {});
  world.clock.advance(8 * DAY);
  expect(reports()).toHaveLength(1);
  for (const { id, userId } of permissions(world).all()) if (userId === USERS.admin.id) permissions(world).remove(id);
  world.clock.advance(8 * DAY);
  expect(reports()).toHaveLength(1);
});
