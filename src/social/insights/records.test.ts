/*
 * Feeds answers, cut down to what matters, straight into the readers and checks what comes out,
 * without a screen or a request. Two rules run through the cases: what lacks its id is refused or
 * left out, while odd or missing figures get a fallback. Text from an address or a search field is
 * held to its own narrow patterns.
 */
import { expect, test } from "vitest";
import { readPage } from "@/kernel/api/page";
import { parse, UnreadableAnswer, type Schema } from "@/kernel/api/record";
import { AudienceVoiceSnapshot } from "./audience-voice";
import { SocialEventReport } from "./event-report";
import { eventIdIn, hasEventUpdates, SocialEventEntry } from "./events-overview";
import { PostAnalytics } from "./post-insights";
import { toHashtag } from "./useEventBuzz";

/**
 * Goes through a page, since that leaves out a row it can't read, where `parse` alone would throw.
 */
const rowsOf = <Row>(of: Schema<Row>, events: unknown[]) => readPage(of, { data: { events } }, "events").rows;

test("an event without an id is left out of the overview, and odd figures get their fallbacks", () => {
  // Three odd values at once: "live" is no known state and becomes "upcoming", the first one; -3
  // is raised to 0; an exponent of 7 isn't accepted and becomes null.
  const sent = { name: "Gala", state: "live", posts: { awaiting_approval: -3 }, currency_exponent: 7 };
  const events = rowsOf(SocialEventEntry, [
    { ...sent, event_id: 0 },
    { ...sent, event_id: "12" },
  ]);
  expect(events).toMatchObject([
    { eventId: 12, state: "upcoming", posts: { awaitingApproval: 0 }, openQuestions: null, currencyExponent: null },
  ]);
});

// It takes an explicit false to deny the feature; saying nothing allows it.
test.each([
  [{}, true],
  [{ features: { event_updates: true } }, true],
  [{ features: { event_updates: false } }, false],
])("with %o event updates are offered: %s", (meta, isOffered) => expect(hasEventUpdates(meta)).toBe(isOffered));

// "1e3" would be 1000 to `Number`, but only digits pass the pattern. "0" passes it and is then
// refused, as an id has to be positive.
test.each([
  ["12", 12],
  ["0012", 12],
  ["12a", null],
  ["1e3", null],
  ["0", null],
])("an address with the event %s opens the report of %s", (text, id) =>
  expect(eventIdIn(new URLSearchParams({ event_id: text }))).toBe(id),
);

test("there is no report without its event, and its conversation counts as known unless it is denied", () => {
  // A name doesn't make up for the missing id: the whole report is unreadable, not just its event.
  expect(() => parse(SocialEventReport, { event: { name: "Gala" } })).toThrow(UnreadableAnswer);
  expect(parse(SocialEventReport, { event: { event_id: 1 } }).conversation.available).toBe(true);
});

// In the last row the empty list gives no summary at all, so both members come out undefined.
test.each([
  [{ status: "queued" }, "pending", true],
  [{ status: "ready", is_refreshing: true }, "ready", true],
  [{ status: "ready" }, "ready", false],
  [[], undefined, undefined],
])("a post's summary that is sent as %o is %s and still being written: %s", (intelligence, status, isRefreshing) => {
  // An address that would run a script reads as null and so can't become a link.
  const read = parse(PostAnalytics, { media: { permalink: "javascript:alert(1)" }, intelligence });
  expect(read.media.permalink).toBeNull();
  expect([read.intelligence?.status, read.intelligence?.isRefreshing]).toEqual([status, isRefreshing]);
});

// The first two rows are held against 134 of 4200, about 3.19 per cent. In the third, 54 of 4200
// is about 1.29, and 0.2 lies nearer to that than 20 does, so it stays. The fourth has no reach to
// be held against.
test.each([
  ["a share", 0.0342, { reach: 4200, likes: 120, comments: 14 }, 3.42],
  ["per cent", 3.4, { reach: 4200, likes: 120, comments: 14 }, 3.4],
  ["per cent of many followers", 0.2, { reach: 4200, likes: 40, comments: 14 }, 0.2],
  ["what nothing can be held against", 0.0342, { likes: 120 }, 0.0342],
  ["nothing", null, { reach: 4200, likes: 120 }, null],
])("an engagement rate that is sent as %s is read in per cent", (_, engagement_rate, metrics, rate) => {
  const read = parse(PostAnalytics, { media: {}, metrics, engagement_rate }).engagementRate;
  // Rounding takes off what floating point adds when a share is multiplied by 100; null passes by
  // untouched.
  expect(read && Number(read.toFixed(4))).toBe(rate);
});

test("what isn't whole is left out of a snapshot, and a mood that nobody knows is kept", () => {
  const said = { id: 1, author_id: "fan-1", author_label: "Mia", text: "Hello", profile: { id: "7" } };
  // The second comment has no author label and is dropped whole. The third loses only its profile,
  // whose id of 0 is none.
  const comments = [said, { ...said, id: 2, author_label: "" }, { ...said, id: 3, profile: { id: 0 } }];
  const sentiment_counts = { positive: 3, puzzled: 1 };
  const { conversations } = parse(AudienceVoiceSnapshot, {
    status: "brewing",
    conversations: [{ root_comment_id: 0 }, { root_comment_id: 1, comments, sentiment_counts }],
  });
  // The conversation whose root is 0 is gone, and the unknown status "brewing" hasn't made the
  // snapshot unreadable.
  expect(conversations).toHaveLength(1);
  expect(conversations[0]!.sentimentCounts).toEqual(sentiment_counts);
  expect(conversations[0]!.comments.map(({ id, profile }) => [id, profile?.id])).toEqual([
    [1, 7],
    [3, undefined],
  ]);
});

// Letters of any script count, so "ü" passes. The # and the spaces around the word go before the
// check, which leaves nothing of a lone "#".
test.each([
  ["#Winter_Lights ", "winter_lights"],
  ["Zürich2027", "zürich2027"],
  ["two words", null],
  ["2027", null],
  ["#", null],
])("“%s” searches for the hashtag %s", (typed, hashtag) => expect(toHashtag(typed)).toBe(hashtag));
