/*
 * Checks the reading and writing of campaigns without a screen or server. It covers the fallbacks
 * for unknown values, the way criteria go in and out, the body and problems of the form, and the
 * small sums and texts shown to the reader. Dates are compared with a fixed `now`, so the results
 * don't depend on the day of the run.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { CampaignComment, readTargetCriteria, SocialCampaign, summariseComments, targetCriteriaBody } from "./campaign";
import { campaignTotals } from "./campaign";
import { campaignBody, checkCampaign, NEW_CAMPAIGN } from "./campaign-form";
import { conversionDay, conversionValue } from "./CampaignRecipientsList";

test("a campaign of a kind and state that this page doesn't know can be read, and says what the server called it", () => {
  // Unknown words fall back to "bulk_post" and "draft", while `sentStatus` keeps "archived".
  // Fields that weren't sent get their defaults, such as 0 for a count and null for an optional
  // id.
  expect(parse(SocialCampaign, { id: 1, campaign_type: "poll", status: "archived" })).toMatchObject({
    campaignType: "bulk_post",
    status: "draft",
    sentStatus: "archived",
    platform: "instagram",
    lockVersion: 1,
    sentCount: 0,
    eventId: null,
  });
});

// Each row holds what the server sent, what is read from it, and what is written back. Unfit
// entries vanish singly: "mega" and 3 leave only "mid", "x" leaves only 3, and "yes" is no
// boolean. An empty keyword disappears, but `false` must survive.
test.each([
  [{ tiers: ["mid", "mega", 3], purchased: "yes" }, { tiers: ["mid"] }, { tiers: ["mid"] }],
  [{ media_id: 4, filters: { keyword: "" } }, { mediaId: 4 }, { media_id: 4 }],
  [
    { filters: { keyword: "tickets" }, comment_ids: [3, "x"], exclude_customers: false },
    { keyword: "tickets", commentIds: [3], excludeCustomers: false },
    { filters: { keyword: "tickets" }, comment_ids: [3], exclude_customers: false },
  ],
])("the criteria %j are read, and written back", (sent, criteria, written) => {
  expect(readTargetCriteria(sent)).toEqual(criteria);
  expect(targetCriteriaBody(criteria as never)).toEqual(written);
});

/**
 * Valid as it stands, so each case below changes only what it is about. The blanks around the name
 * are there to be trimmed.
 */
const sound = { ...NEW_CAMPAIGN, name: " Come ", accountId: 1, message: "Hi: {link}", eventId: "101", mediaId: "4" };

test("a campaign is sent without what it lacks, and without what was chosen for another type", () => {
  const body = { account_id: 1, name: "Come", message_template: "Hi: {link}", event_id: 101 };
  const wanted = { campaign_type: "bulk_post", target_criteria: { media_id: 4 } };
  // `groupIds` and `minComments` belong to other types, so they must not show up in the criteria
  // of a "bulk_post".
  expect(campaignBody({ ...sound, groupIds: [7], minComments: 3 })).toEqual({ ...body, ...wanted });
  const withWord = { media_id: 4, filters: { keyword: "ticket" } };
  expect(campaignBody({ ...sound, keyword: " ticket " }).target_criteria).toEqual(withWord);
  const segment = { ...sound, campaignType: "smart_segment" as const, segmentPurchase: "non_buyers" as const };
  expect(campaignBody(segment).target_criteria).toEqual({ purchased: false });
});

test.each([
  [{}, {}],
  [{ eventId: "" }, { eventId: "linkNeeded" }],
  [{ eventId: "", destinationUrl: "lantern.example" }, {}],
  [{ eventId: "", message: "{event_name}", destinationUrl: "lantern.example" }, { eventId: "eventNeeded" }],
  [{ destinationUrl: "javascript:alert(1)" }, { destinationUrl: "notWeb" }],
  [{ scheduledAt: "2027-01-01T10:00:00" }, { scheduledAt: "past" }],
])("with %j the form says %j", (values, problems) => {
  // `sound` has the message "Hi: {link}", so taking its event away gives "linkNeeded" until a
  // destination is there. With `{event_name}` a destination doesn't help.
  expect(checkCampaign({ ...sound, ...values }, new Date("2027-05-01T00:00:00"))).toEqual(problems);
});

test("the chosen comments come to their fans, of whom some can't be messaged any more", () => {
  const comment = (id: number, social_user_id: number, is_dm_window_open: boolean) =>
    parse(CampaignComment, { id, social_user_id, is_dm_window_open });
  // Comments 1 and 2 come from fan 5, and one open window is enough to reach them. Fan 6 can't be
  // reached, comment 4 isn't chosen, and 99 isn't loaded: three comments, two fans, one of them
  // reachable.
  const loaded = [comment(1, 5, true), comment(2, 5, false), comment(3, 6, false), comment(4, 7, true)];
  expect(summariseComments(loaded, [1, 2, 3, 99])).toEqual({
    selectedComments: 3,
    uniqueFans: 2,
    reachableFans: 1,
    unreachableFans: 1,
  });
});

test("totals add up the rows, and there may be none", () => {
  expect(campaignTotals([])).toEqual({ active: 0, sent: 0, clicks: 0, orders: 0 });
});

test("a conversion's value and day are written for the reader", () => {
  // "EURO" isn't a three-letter currency code, so the number is expected with the word behind it
  // instead of a symbol. Without a currency there is no text at all.
  expect(conversionValue({ valueAmount: 2500, currency: "EURO" }, "en-GB")).toBe("2,500 EURO");
  expect(conversionValue({ valueAmount: 24.5, currency: "GBP" }, "en-GB")).toBe("£24.50");
  expect(conversionValue({ valueAmount: 24.5, currency: "" }, "en-GB")).toBe("");
  expect(conversionDay("2027-05-01 10:00:00", "en-GB")).toBe("1 May");
  expect(conversionDay("", "en-GB")).toBe("");
});
