import { expect, test } from "vitest";
import { composerProblems, createdNews, newPostValues, toPostInput } from "./composer-values";

const accounts = [
  { id: 1, platform: "instagram" },
  { id: 2, platform: "facebook" },
];
const photo = (number: number) => ({ url: `/${number}.jpg`, type: "image" as const });
const photos = (count: number) => Array.from({ length: count }, (_, place) => photo(place));
const now = new Date("2027-05-01T12:00");
const sound = newPostValues({ accountIds: [1], media: photos(1), scheduledAt: "2027-05-02T12:00:00" });

test.each([
  [{}, {}],
  [{ accountIds: [] }, { accountIds: "accountRequired" }],
  [{ accountIds: [1, 3] }, { accountIds: "accountUnavailable" }],
  [{ mediaKind: "text", media: [], caption: "Hello" }, { accountIds: "kindUnsupported" }],
  [
    { mediaKind: "text", accountIds: [2], media: photos(1), caption: " " },
    { media: "textNoMedia", caption: "captionRequired" },
  ],
  [{ media: [] }, { media: "mediaRequired" }],
  [{ media: photos(2) }, { media: "mediaUnfit" }],
  [{ mediaKind: "reel" }, { media: "mediaUnfit" }],
  [{ mediaKind: "carousel" }, { media: "carouselTooFew" }],
  [{ mediaKind: "carousel", media: photos(10) }, {}],
  [{ mediaKind: "carousel", media: photos(11) }, { media: "carouselTooMany" }],
  [{ caption: "a".repeat(2201) }, { caption: "captionTooLong" }],
  [{ scheduledAt: "" }, { scheduledAt: "scheduleRequired" }],
  [{ scheduledAt: "2027-05-01T12:00:00" }, { scheduledAt: "scheduleInPast" }],
  [{ scheduledAt: "", schedule: "now" }, {}],
  [{ collaborators: ["@velvet.foxes", "b", "c", "d"] }, { collaborators: "tooManyCollaborators" }],
  [{ collaborators: ["velvet foxes"] }, { collaborators: "invalidCollaborator" }],
  [{ collaborators: ["velvet foxes"], accountIds: [2] }, {}],
  [{ context: "event" }, { eventId: "eventRequired" }],
  [{ context: "series", eventId: "101" }, { seriesId: "seriesRequired" }],
] as const)("a post with %o has the problems %o", (values, problems) => {
  expect(composerProblems({ ...sound, ...(values as object) }, accounts, { now })).toEqual(problems);
});

test("a draft may have gaps, but no wrong parts", () => {
  const draft = newPostValues({ accountIds: [1], caption: "a".repeat(2201), media: photos(2) });
  expect(composerProblems(draft, accounts, { isDraft: true })).toEqual({
    caption: "captionTooLong",
    media: "mediaUnfit",
  });
  expect(composerProblems(newPostValues({ accountIds: [1] }), accounts, { isDraft: true })).toEqual({});
});

test("only what the kind of post and the chosen time need is sent", () => {
  const values = { ...sound, coverUrl: "/cover.jpg", eventId: "101", collaborators: ["@velvetfoxes"] };
  expect(toPostInput({ ...values, schedule: "next_slot" }, "schedule", accounts)).toMatchObject({
    payload: { caption: "", media: photos(1), collaborators: ["velvetfoxes"] },
    eventId: null,
    scheduledAt: null,
    schedule: "next_slot",
    aiGenerated: false,
  });
  expect(toPostInput(values, "schedule", accounts).payload).not.toHaveProperty("coverUrl");
});

test.each([
  ["draft", ["draft"], "draftSaved"],
  ["schedule", ["scheduled", "scheduled"], "scheduled"],
  ["queue", ["scheduled"], "queued"],
  ["publish", ["publishing"], "published"],
  ["schedule", ["pending_approval"], "sentForApproval"],
  ["publish", ["pending_approval", "publishing"], "createdMixed"],
] as const)("a wish to %s that leaves %o is told as %s", (wish, states, news) => {
  expect(createdNews(wish, states)).toBe(news);
});
