/*
 * Lists the routes of a brand's social media: a start page and one route for each section.
 * `section` derives the address and the right from the same name, so "inbox" gives
 * `/brand/:id/social/inbox` and `brand.social.inbox`, and renaming a section changes both. Page
 * code sits behind dynamic imports, which run when a route's `page` or `prefetch` is called. A
 * section's page then goes through `inSocial` before the router gets it.
 */
import type { ComponentType } from "react";
import type { AppRoute, RouteSample } from "@/kernel/frame/route";
import type { SocialSection } from "@/kernel/roles/social-sections";

/**
 * A function and not a promise, so that listing the routes starts no import. It must resolve to
 * the component itself, which is why each loader picks a named export out of its module.
 */
type LoadPage = () => Promise<ComponentType>;

/** A section of a brand's social media, for the roles that have it. Its page draws `SocialLayout`. */
const section = (
  name: SocialSection,
  catalogues: string[],
  page: LoadPage,
  sample?: RouteSample,
  prefetch?: AppRoute["prefetch"],
): AppRoute => ({
  path: `/brand/:id/social/${name}`,
  right: `brand.social.${name}`,
  catalogues: ["social", "socialLive", "socialAccounts", "socialAnalytics", ...catalogues],
  // The call to `page()` inside reaches the parameter of `section`, because a method in shorthand
  // doesn't bind its own name. Written as a named function expression called `page`, it would call
  // itself without end.
  async page() {
    // Both imports start together, so opening a section takes as long as the slower one and not
    // the sum of the two. If either fails, the whole load fails.
    const [{ inSocial }, Page] = await Promise.all([import("./frame/SocialRoute"), page()]);
    return inSocial(Page);
  },
  prefetch,
  sample,
});

/**
 * A section names here the catalogues that its components read beyond the four that `section`
 * adds; a component that uses `socialEventUpdate`, for example, needs it in the list of the
 * section that draws it. The suffixes under `views` are query strings to follow the section's
 * path. Publish is the one entry with a `prefetch`, which imports the same module as its page, so
 * it brings in the page's code along with whatever it reads.
 */
export const socialRoutes: AppRoute[] = [
  {
    path: "/brand/:id/social",
    right: "brand.social",
    // Built by hand, since it has no section name: the path and the right stay bare, no catalogues
    // are listed, and the page isn't passed through `inSocial`.
    page: async () => (await import("./frame/SocialRoute")).SocialStartPage,
    sample: { unlinked: true },
  },
  section(
    "overview",
    ["socialOverview", "socialActivity", "socialEventReport", "socialAssistant", "socialEventUpdate"],
    async () => (await import("./home/SocialHomePage")).SocialHomePage,
  ),
  section(
    "assistant",
    ["socialAssistant", "socialPublish", "socialWorkflows", "socialEventUpdate"],
    async () => (await import("./assistant/SocialAssistantPage")).SocialAssistantPage,
    { views: [{ suffix: "?event_id=101" }, { suffix: "?tab=done" }, { suffix: "?tab=settings" }] },
  ),
  section("work", ["socialWork", "socialInbox"], async () => (await import("./work/WorkQueuePage")).WorkQueuePage),
  section(
    "inbox",
    ["socialInbox", "socialFanStory", "socialFans", "socialWork", "supportInbox"],
    async () => (await import("./inbox/SocialInboxPage")).SocialInboxPage,
    { views: [{ suffix: "?thread_id=6" }] },
  ),
  section(
    "comments",
    ["socialComments", "socialActivity", "socialWork", "socialFanStory", "socialAssistant"],
    async () => (await import("./comments/CommentsInboxPage")).CommentsInboxPage,
  ),
  section(
    "activity",
    ["socialActivity", "socialComments", "socialWork"],
    async () => (await import("./activity/SocialActivityPage")).SocialActivityPage,
  ),
  section(
    "publish",
    ["socialPublish", "socialVoice", "socialEventUpdate", "socialWork"],
    async () => (await import("./publish/PublishPage")).PublishPage,
    {
      views: [
        { suffix: "?tab=calendar&context=event&event_id=101" },
        { suffix: "?post_update=102" },
        { suffix: "?tab=plan" },
        { suffix: "?tab=plan&plan=3" },
        { suffix: "?item_id=1" },
      ],
    },
    async (id) => (await import("./publish/PublishPage")).prefetchPublishing(id),
  ),
  section(
    "campaigns",
    ["socialCampaigns", "socialGraph", "socialAssistant", "socialWorkflows", "socialWork"],
    async () => (await import("./campaigns/CampaignsPage")).CampaignsPage,
    { views: [{ suffix: "?campaign_id=1" }] },
  ),
  section(
    "templates",
    ["socialCampaigns", "socialAssistant", "socialWorkflows"],
    async () => (await import("./campaigns/DmTemplatesPage")).DmTemplatesPage,
  ),
  section(
    "workflows",
    ["socialWorkflows", "socialWork"],
    async () => (await import("./workflows/WorkflowsPage")).WorkflowsPage,
    { views: [{ suffix: "?event_id=101" }, { suffix: "?workflow_id=1" }, { suffix: "?presale_id=2" }] },
  ),
  section(
    "audiences",
    ["socialAudiences", "socialGraph", "socialWorkflows"],
    async () => (await import("./audiences/AudiencesPage")).AudiencesPage,
  ),
  section("analytics", [], async () => (await import("./insights/PerformancePage")).PerformancePage, {
    views: [{ suffix: "?account_id=1" }],
  }),
  section(
    "event-report",
    ["socialEventReport", "socialAssistant", "socialWork", "socialEventUpdate"],
    async () => (await import("./insights/EventReportPage")).EventReportPage,
    { views: [{ suffix: "?event_id=101" }] },
  ),
  section(
    "voice",
    ["socialAudienceVoice", "socialWork"],
    async () => (await import("./insights/AudienceVoicePage")).AudienceVoicePage,
  ),
  section(
    "posts",
    ["socialPosts", "socialPublish", "socialWork"],
    async () => (await import("./insights/PostsPage")).PostsPage,
    {
      views: [{ suffix: "?media_id=1" }],
    },
  ),
  section(
    "graph",
    ["socialGraph", "socialFanStory", "socialFans"],
    async () => (await import("./graph/FanGraphPage")).FanGraphPage,
    { views: [{ suffix: "?tab=influencers" }, { suffix: "?tab=map" }, { suffix: "?account_id=2" }] },
  ),
  section("fans", ["socialFans", "socialFanStory"], async () => (await import("./fans/FansPage")).FansPage),
  section(
    "accounts",
    ["socialSeries", "events"],
    async () => (await import("./accounts/SocialAccountsPage")).SocialAccountsPage,
  ),
  section("series", [], async () => (await import("./frame/SocialRoute")).SeriesRedirect, { unlinked: true }),
];
