/*
 * Checks which account records are accepted, how capabilities fall back on the network's usual
 * ones, and how live revisions and their intervals are read. The record cases each lay a few
 * values over one valid base account, so a refusal comes from those values alone.
 */
import { expect, test } from "vitest";
import { liveIntervals, SocialLiveRevisions } from "../frame/live-revisions";
import { parse } from "@/kernel/api/record";
import { accountHasCapabilities, isSocialAccountRecord, socialAccountCapabilities } from "./social-accounts";

const account = {
  id: 1,
  brand_id: 10,
  platform: "instagram",
  connection_mode: "instagram_direct",
  scope_type: "brand",
  event_id: null,
  venue_id: null,
  series_id: null,
  status: "active",
  token_health: "ok",
  lock_version: 1,
  capabilities: {},
  inbox_settings: { bridge_enabled: true, auto_reply_mode: "off", event_id_hint: null, concierge_widget_id: null },
  requires_approval: false,
};

// The last row leaves out `event_id_hint`: an id that is missing is refused, though the base
// account's null is accepted.
test.each([
  [{}, true],
  [{ scope_type: "event" }, false],
  [{ scope_type: "event", event_id: 101 }, true],
  [{ lock_version: 1.5 }, false],
  [{ platform: "fax" }, false],
  [{ capabilities: { comments: "yes" } }, false],
  [{ inbox_settings: { bridge_enabled: true, auto_reply_mode: "off", concierge_widget_id: null } }, false],
])("an account with %o counts: %s", (values, counts) => {
  expect(isSocialAccountRecord({ ...account, ...values })).toBe(counts);
});

test("a capability is the network's usual one unless the account says otherwise", () => {
  expect(socialAccountCapabilities({ messaging: true, direct_messages: false }, "facebook").directMessages).toBe(false);
  expect(socialAccountCapabilities({ messaging: true }, "tiktok")).toMatchObject({
    directMessages: true,
    comments: false,
  });
  // Without capabilities the network alone decides, so TikTok fails even when nothing is wanted,
  // and Instagram passes for `hashtagSearch`, which no network has by default.
  expect(accountHasCapabilities({ platform: "tiktok" }, [])).toBe(false);
  expect(accountHasCapabilities({ platform: "instagram" }, ["hashtagSearch"])).toBe(true);
});

test("the feed of changes is read strictly, and asked at a brand's own pace", () => {
  // Only "17" can be read as a count; the negative, the fraction, the word and the number past the
  // safe integers each become 0.
  const revisions = { activity: "17", inbox: -1, work_item: 1.5, fans: "abc", fan_matches: 2 ** 53 };
  expect(parse(SocialLiveRevisions, { available: "true", revisions })).toEqual({
    available: false,
    revisions: { activity: 17, inbox: 0, work_item: 0, fans: 0, fan_matches: 0 },
  });
  expect(liveIntervals("42", { fast: 0, slow: 0 })).toEqual({ fast: 4662, slow: 11_662 });
});
