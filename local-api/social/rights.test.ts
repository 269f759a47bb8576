import { expect, test } from "vitest";
import { USERS } from "../seed.ts";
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
