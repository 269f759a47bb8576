/*
 * Checks the publishing code that needs no page: how answers with gaps or odd values are read,
 * what is sent for a post, and how counts, dates and key dates are worked out. The inputs are
 * mostly raw answers in the server's names, run through the real parsers, so the defaults are
 * tested together with the functions that rely on them. Sentences are compared in their final
 * wording, for which the texts are loaded once before the tests.
 */
import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { parse } from "@/kernel/api/record";
import { getFormat } from "@/kernel/format/useFormat";
import { gapAhead } from "./calendar-days";
import { movedTo } from "./moved-post";
import { BestTimeJob, PostingSchedule } from "./posting-times";
import { countPosts, markersOf, markSummary, milestoneDetail, PublishingCalendar } from "./publishing-calendar";
import {
  assistedAttribution,
  chipCount,
  contextOf,
  nextLookIn,
  postBody,
  SocialPost,
  type PostInput,
} from "./social-post";

const t = (await loadTexts(["socialPublish"])).getFixedT(null, "socialPublish");
/**
 * Sixteen characters twice make 32 lowercase hex digits, the form that is accepted as a job id.
 */
const jobId = "0123456789abcdef".repeat(2);

test("a post with gaps is read with its defaults", () => {
  expect(parse(SocialPost, { publishing_intent: "surprise", payload: { media: "none" } })).toMatchObject({
    publishingIntent: "general",
    mediaKind: "photo",
    status: "draft",
    platform: "instagram",
    lockVersion: 1,
    payload: { caption: "", media: [] },
  });
});

// Upper case and a length of 31 are both refused: the id is neither converted nor repaired.
test.each([
  [jobId, jobId],
  [jobId.toUpperCase(), null],
  [jobId.slice(1), null],
])("the assistant's job %s is read as %s", (content_job_id, contentJobId) => {
  const post = parse(SocialPost, { ai_generated: true, content_job_id });
  // A post whose job id can't be read also loses its aiGenerated mark, although the server sent
  // true. The two stand or fall together.
  expect([post.aiGenerated, post.contentJobId]).toEqual([contentJobId !== null, contentJobId]);
});

// Nothing given sends nothing, and false is sent without an id. True with a malformed id, or an id
// without true, throws instead of sending a claim that doesn't hold.
test("a post names the assistant's job only where the assistant helped", () => {
  expect(assistedAttribution({})).toEqual({});
  expect(assistedAttribution({ aiGenerated: false })).toEqual({ ai_generated: false });
  expect(assistedAttribution({ aiGenerated: true, contentJobId: jobId })).toHaveProperty("content_job_id", jobId);
  expect(() => assistedAttribution({ aiGenerated: true, contentJobId: "12" })).toThrow("requires a verified");
  expect(() => assistedAttribution({ contentJobId: jobId })).toThrow("without assisted attribution");
});

test("a null clears a post's event, and what isn't given isn't sent", () => {
  const input: PostInput = { mediaKind: "photo", payload: { caption: "", media: [] }, action: "draft", eventId: null };
  // The round trip through JSON shows what is really sent: keys that are undefined vanish, while
  // the null that clears the event stays.
  expect(JSON.parse(JSON.stringify(postBody({ account_ids: [1] }, input)))).toEqual({
    account_ids: [1],
    media_kind: "photo",
    payload: { caption: "", media: [] },
    action: "draft",
    event_id: null,
  });
});

test("posts on their way out count as scheduled", () => {
  const counts = { scheduled: 2, processing_container: 1, awaiting_container: 1, publishing: 1, draft: 3 };
  // The empty chip counts everything: 2 + 1 + 1 + 1 + 3 = 8. "scheduled" takes in the three states
  // on the way out, 2 + 1 + 1 + 1 = 5, and a status without a count gives 0.
  expect(["", "scheduled", "draft", "failed"].map((chip) => chipCount(chip, counts))).toEqual([8, 5, 3, 0]);
});

// Published posts need no further look. A time far ahead waits an hour at most, while an overdue
// post or one being published is looked at after 4 seconds. With several posts the shortest wait
// wins.
test.each([
  [[["published", "2099-01-01 10:00:00"]], false],
  [[["scheduled", "2099-01-01 10:00:00"]], 3_600_000],
  [[["scheduled", "2020-01-01 10:00:00"]], 4000],
  [
    [
      ["scheduled", "2099-01-01 10:00:00"],
      ["publishing", null],
    ],
    4000,
  ],
] as const)("posts like %o are read again after %s", (posts, wait) => {
  expect(nextLookIn(posts.map(([status, scheduledAt]) => ({ status, scheduledAt })))).toBe(wait);
});

test("odd answers about posting times fall back", () => {
  // Version 0 is raised to 1, a missing saved part is null, and a missing suggestion is still a
  // whole one with defaults.
  expect(parse(PostingSchedule, { lock_version: 0 })).toMatchObject({
    lockVersion: 1,
    saved: null,
    suggested: { timezone: "UTC", slots: [] },
  });
  const result = {
    recommended_slots: [{ reason_codes: ["moon", "clear_calendar"], account_ids: [0, 3] }],
    warnings: [{ code: "eclipse" }],
  };
  const job = parse(BestTimeJob, { status: "paused", result });
  // "paused" is no known status, so the first of the list stands in; the confidence and the
  // warning below fall back in the same way.
  expect(job.status).toBe("queued");
  expect(job.result?.recommendedSlots[0]).toMatchObject({
    reasonCodes: ["clear_calendar"],
    accountIds: [3],
    confidence: "low",
  });
  expect(job.result?.warnings).toEqual([{ code: "limited_history", severity: "info", accountId: null }]);
});

test("only posts that are still to go out are planned, and fill the days ahead", () => {
  // Months count from 0 in Date.UTC, so 4 is May and this is the day of the calendar's one entry.
  const today = Date.UTC(2027, 4, 1);
  const calendar = (counts: Record<string, number>) => {
    const days = [{ date: "2027-05-01", total: 3, counts }];
    return parse(PublishingCalendar, { days, window_start: "2027-04-01", window_end: "2027-06-01" });
  };
  // Both days have 3 posts and differ in the third alone. A scheduled one fills the day ahead; a
  // draft doesn't, so the gap remains.
  const [planned, done] = [
    calendar({ published: 1, failed: 1, scheduled: 1 }),
    calendar({ published: 1, failed: 1, draft: 1 }),
  ];
  expect(countPosts(planned.days[0])).toEqual({ total: 3, published: 1, failed: 1, planned: 1 });
  expect([gapAhead(planned, today), gapAhead(done, today)]).toEqual([false, true]);
});

test("a post moves to another day at its own time", () => {
  // Texts without a zone are read as local time. In much of Europe the clocks go forward on 28
  // March 2027, so the right answer is 71 hours later there, and adding three times 24 hours would
  // give 10:00.
  expect(movedTo(new Date("2027-03-26T09:00"), "2027-03-29")).toEqual(new Date("2027-03-29T09:00"));
});

const date = "2027-05-01";
/**
 * Starts at 08:00 UTC, which is 09:00 in London in summer, so the sentences below also show that
 * the event's zone is used.
 */
const keyDate = {
  date,
  milestone: "on_sale",
  eventName: "Winter Lights",
  at: "2027-05-01T08:00:00Z",
  timeZone: "Europe/London",
  ticketTypeNames: ["Early bird", "Balcony"],
  ticketTypeCount: 2,
  endsAt: "2027-05-04T18:00:00Z",
};
const marker = { date, name: "Winter Lights", startsAt: "", timeZone: "", soldOut: false };

test("a key date's time zone is found under either name", () => {
  // The third entry has no zone under either name and is read as an empty text, not as UTC.
  const zones = [{ time_zone: "Europe/Berlin" }, { timezone: "America/New_York" }, {}];
  const { events, milestones } = parse(PublishingCalendar, { events: zones, milestones: zones });
  const found = ["Europe/Berlin", "America/New_York", ""];
  expect([events, milestones].map((marks) => marks.map(({ timeZone }) => timeZone))).toEqual([found, found]);
});

test("a day's cell names the first event and marks each kind of key date once", () => {
  const lastChance = { ...keyDate, milestone: "last_chance" };
  // The third event is on the next day and must not count, which leaves one more after the first.
  // The last chance is there twice and must be marked once, in the order of first appearance.
  const calendar = {
    events: [marker, { ...marker, name: "Velvet Foxes" }, { ...marker, date: "2027-05-02" }],
    milestones: [keyDate, lastChance, lastChance],
    suggestedPosts: [{ id: "1", date, caption: "", eventName: "", scheduledAt: "" }],
  };
  expect(markSummary(markersOf(calendar, date))).toEqual({
    event: marker,
    moreEvents: 1,
    milestones: ["on_sale", "last_chance"],
    hasDrafts: true,
  });
});

// Five types with two named gives "3 more". Without names the count of 2 is ignored. The last
// chance uses endsAt, 18:00 UTC and so 19:00 in London, and an unknown milestone reads as sold
// out.
test.each([
  [{}, "Early bird, Balcony, from 1 May 2027, 09:00"],
  [{ ticketTypeCount: 5 }, "Early bird, Balcony and 3 more ticket types, from 1 May 2027, 09:00"],
  [{ ticketTypeNames: [] }, "Sales open at 1 May 2027, 09:00"],
  [{ milestone: "last_chance" }, "A good time for a last-chance post, until 4 May 2027, 19:00."],
  [{ milestone: "gone" }, "The assistant found this event sold out."],
])("a key date with %o reads “%s”", (own, text) => {
  expect(milestoneDetail({ ...keyDate, ...own }, t, getFormat("en-GB"))).toBe(text);
});

// A general post without event or series has no context worth showing. Any other intent names the
// brand, and an event or series without a name is called by its kind.
test.each([
  [{ publishing_intent: "general" }, null],
  [{ publishing_intent: "presale" }, "Brand · Presale"],
  [{ event_id: 4, event_name: "Winter Lights" }, "Winter Lights · General"],
  [{ event_id: 4 }, "Event · General"],
  [{ series_id: 4 }, "Event series · General"],
])("the context of a post with %o is %s", (post, text) => {
  expect(contextOf(parse(SocialPost, post), t)).toBe(text);
});
