/*
 * Checks the parts of event updates that need neither a screen nor a server: reading a loosely
 * shaped record, keeping the `post_update` parameter in an address, and wording an event's start.
 * The expected values pin the fallbacks that the screens rely on.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { describeEventStart } from "./event-timing";
import { readPostUpdateParam, writePostUpdateParam } from "../post-update-address";
import { SocialEventUpdate } from "./event-updates";

/**
 * The ids are what make this count as an update; the tests spread it and spoil single fields.
 */
const sent = { id: 3, event_id: 101, reason: "The doors open later" };

test("an update is read with its fallbacks, and nothing else counts as one", () => {
  // Values outside a known list become the first of that list: "paused" reads as active, "writing"
  // as failed and "later" as assistant. The text "yes" is not true, and a template with id 0 is no
  // template.
  const odd = {
    ...sent,
    status: "paused",
    fan_action: "",
    options: { pause_promotional_posts: "yes", draft_destination: "later" },
    drafts: { status: "writing" },
    reply_template: { id: 0, name: "Doors" },
    available_actions: ["resume"],
  };
  expect(parse(SocialEventUpdate, odd)).toMatchObject({
    status: "active",
    fanAction: null,
    options: { pausePromotionalPosts: false, draftDestination: "assistant" },
    drafts: { status: "failed", suggestionIds: [] },
    replyTemplate: null,
    canResume: true,
  });
  for (const none of [null, { ...sent, id: 0 }, { ...sent, event_id: null }])
    expect(parse(SocialEventUpdate, none)).toBeNull();
});

// Only a plain whole number is accepted. A leading zero, an encoded plus sign, a fraction and a
// number too large to be held exactly all give null.
test.each([
  ["?post_update=42&tab=queue", 42],
  ["?post_update=042", null],
  ["?post_update=%2B42", null],
  ["?post_update=4.5", null],
  ["?post_update=99999999999999999999", null],
])("the address %s opens the update of %s", (search, eventId) => {
  expect(readPostUpdateParam(search)).toBe(eventId);
});

test("the address keeps its other parameters", () => {
  expect(writePostUpdateParam("?post_update=42", null)).toBe("");
  expect(writePostUpdateParam("?tab=calendar", 42)).toBe("?tab=calendar&post_update=42");
  expect(writePostUpdateParam("?tab=calendar&post_update=42", null)).toBe("?tab=calendar");
});

// Calendar days in the event's zone count, not hours. From 21:00 to 23:30 UTC is two and a half
// hours, yet in Paris that runs from 22:00 to 00:30 and so is "tomorrow". In Tokyo 46 hours span
// two dates.
test.each([
  ["2026-12-27 23:30:00", "2026-12-27T21:00:00Z", "Europe/London", "Sun 27 Dec, 23:30", "today"],
  ["2026-12-27 23:30:00", "2026-12-27T21:00:00Z", "Europe/Paris", "Mon 28 Dec, 00:30", "tomorrow"],
  ["2026-12-27T08:00:00+09:00", "2026-12-28T21:00:00Z", "Asia/Tokyo", "Sun 27 Dec, 08:00", "2 days ago"],
])("an event that starts at %s is, at %s in %s, on %s and so %s", (start, now, zone, startLabel, countdownLabel) => {
  expect(describeEventStart(start, zone, "en-GB", new Date(now))).toEqual({ startLabel, countdownLabel });
});

test("an unknown zone is the viewer's, and an unreadable start says nothing", () => {
  const own = Intl.DateTimeFormat().resolvedOptions().timeZone;
  const start = "2026-12-27 23:30:00";
  expect(describeEventStart(start, "Moon/Base", "en-GB")).toEqual(describeEventStart(start, own, "en-GB"));
  expect(describeEventStart("soon", own, "en-GB")).toEqual({ startLabel: "", countdownLabel: "" });
});
