/*
 * Serves campaigns, the comments under a post, the results of a campaign and the message
 * templates. A campaign is created as a draft and afterwards changes through its actions, whose
 * results are written to the row before `sendOn` picks it up. Most figures in an answer aren't
 * stored: they're counted from the recipients, links and orders at each request.
 */
import { Refusal } from "../../answers.ts";
import type { AddRoutes } from "../../api.ts";
import { paged, pageOf } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { isPaidUp, revenueOf, ticketCountOf, toDecimal } from "../../sales/figures.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts } from "../network/accounts.ts";
import { comments } from "../network/comments.ts";
import { fanOf, isDmWindowOpen } from "../network/conversations.ts";
import { fans } from "../network/fans.ts";
import { linksOf, ordersThrough, salesThrough, tapsOf } from "../network/links.ts";
import { posts } from "../network/posts.ts";
import { act, CAMPAIGN_ACTIONS, campaigns, newCampaign, sendOn, type CampaignRow } from "./campaigns.ts";
import { targetsOf } from "./targets.ts";
import { dmTemplates } from "./templates.ts";

const PATH = "brand/:brandId/social/campaigns";
const RIGHT = "brand.social.campaigns";

/**
 * Adds the figures to a campaign. Fans still waiting have no field of their own; they're the total
 * less those sent, failed and skipped. A draft has no recipients yet, so its total is the number
 * of fans who would fit right now, and it can change from one request to the next.
 */
function show(world: World, campaign: CampaignRow) {
  // The list of recipients and the destination URL are taken out here, so they don't reach the
  // answer.
  const { id, brandId, recipients, destination_url: _url, ...row } = campaign;
  const countOf = (wanted: string) => recipients.filter(({ state }) => state === wanted).length;
  return {
    ...row,
    id: Number(id),
    brand_id: Number(brandId),
    platform: accounts(world).find(row.account_id)?.platform,
    total_recipients: row.status === "draft" ? targetsOf(world, campaign).length : recipients.length,
    sent_count: countOf("sent"),
    failed_count: countOf("failed"),
    skipped_count: countOf("skipped"),
    clicks_count: tapsOf(world, `campaign:${id}`),
    orders_count: salesThrough(world, `campaign:${id}`).orders,
  };
}

interface Conversion {
  id: string;
  fan_username: string | null;
  fan_name: string | null;
  occurred_at: string;
  /**
   * Null for a click, which has no value; the currency is then left blank.
   */
  value_amount: number | null;
  currency: string;
  conversion_type: string;
}

/** What fans did with the links that they were sent, the latest first. */
function conversionsOf(world: World, { id }: CampaignRow) {
  // Orders without tickets or not paid up don't count as purchases. If a link has no other orders,
  // it's listed as a click.
  const orders = ordersThrough(world, `campaign:${id}`).filter((order) => ticketCountOf(order) && isPaidUp(order));
  // A link that nobody opened gives no entry, even if an order names it.
  return linksOf(world, `campaign:${id}`)
    .filter(({ taps }) => taps > 0)
    .flatMap((link): Conversion[] => {
      const fan = fans(world).find(link.fanId);
      const own = { fan_username: fan?.username ?? null, fan_name: fan?.name ?? null };
      const tap = { value_amount: null, currency: "", conversion_type: "click" };
      const bought = orders.filter(({ socialLinkId }) => socialLinkId === link.id);
      // One entry for a link without a purchase, however often it was opened. With purchases
      // there's one entry for each order instead: four taps and two paid orders give two entries.
      if (!bought.length) return [{ id: `tap-${link.id}`, ...own, ...tap, occurred_at: link.tappedAt ?? "" }];
      return bought.map((order) => ({
        id: `order-${order.id}`,
        ...own,
        occurred_at: toApiTime(order.placedAt),
        value_amount: Number(toDecimal(revenueOf(order), order.currency)),
        currency: order.currency,
        conversion_type: "purchase",
      }));
    })
    .toSorted((a, b) => b.occurred_at.localeCompare(a.occurred_at));
}

const addCampaigns: AddRoutes = (api) => {
  const { app, world } = api;

  app.get(`/api/${PATH}/media/:postId/comments`, (c) => {
    const brand = brandFor(c, RIGHT);
    const post = posts(world).find(c.req.param("postId"));
    // A post of another brand is answered just like one that doesn't exist.
    if (post?.brandId !== brand.id) throw new Refusal(404, "This post is gone");
    const below = comments(world).all(({ post_id, is_hidden }) => post_id === Number(post.id) && !is_hidden);
    // The page is cut before the rows are made, so the fan and the message window are looked up
    // for at most one page of comments.
    const page = pageOf(below.toReversed(), c.req.query(), 25);
    const rows = page.rows.map((comment) => ({
      id: Number(comment.id),
      social_user_id: comment.social_user_id,
      username: fanOf(world, comment).username,
      text: comment.text,
      like_count: comment.like_count,
      commented_at: comment.commented_at,
      is_dm_window_open: isDmWindowOpen(world, comment),
    }));
    return c.json(paged.items({ ...page, rows }));
  });

  // There's no update or delete among the routes asked for here, so a campaign's text and criteria
  // stay as they were created.
  const { addAction, rowFor } = addResource(api, {
    path: PATH,
    table: campaigns,
    may: RIGHT,
    only: ["list", "read", "create"],
    fields: {
      account_id: 0,
      name: "",
      campaign_type: "bulk_post",
      target_criteria: {},
      message_template: "",
      template_id: null,
      event_id: null,
      destination_url: "",
      scheduled_at: null,
    },
    // An event is asked for only if the text needs one. "Hi {first_name}" passes without it, and
    // so does "{link}" with a destination URL, but "{link}" with neither is refused.
    check: ({ account_id, name, message_template, event_id, destination_url }) => ({
      account_id: accounts(world).find(account_id)?.status !== "active" && "Choose a connected account",
      name: !name.trim() && "Give it a name",
      message_template: !message_template.trim() && "Write a message",
      event_id: /\{(event_name|link)\}/.test(message_template) && !event_id && !destination_url && "Choose an event",
    }),
    onCreate(row, { user }) {
      // Only the template's use is counted. The text that is sent comes from the request's own
      // `message_template`, and the use counts even if the campaign is never launched.
      const template = dmTemplates(world).find(row.template_id ?? undefined);
      if (template) template.usage_count += 1;
      return newCampaign({ ...row, created_by_customer_id: Number(user.id) }, world.now());
    },
    // Runs after every write, not just after a launch or a resume. That does no harm to drafts,
    // paused and ended campaigns, as `sendOn` returns at once for them.
    onWritten: ({ after }) => after && sendOn(world, after),
    version: "lock_version",
    filters: ["status"],
    perPage: 25,
    list: paged.items,
    show: (row) => show(world, row),
  });
  for (const action of CAMPAIGN_ACTIONS) addAction(action, (row) => act(world, row, action));

  // Lists what came of the links, not everybody who was messaged: a fan who never opened the link
  // is missing here.
  app.get(`/api/${PATH}/:id/recipients`, async (c) =>
    c.json(paged.items(pageOf(conversionsOf(world, await rowFor(c)), c.req.query(), 25))),
  );
};

/**
 * Whoever may see campaigns may read the templates, but changing them takes a right of its own.
 */
const addTemplates: AddRoutes = (api) =>
  void addResource(api, {
    path: "brand/:brandId/social/dm-templates",
    table: dmTemplates,
    may: { read: RIGHT, write: "brand.social.templates" },
    fields: { platform: "instagram", name: "", body: "", template_type: "early_bird", variables: [], is_active: true },
    check: ({ name, body }) => ({ name: !name.trim() && "Give it a name", body: !body.trim() && "Write a message" }),
    onCreate: (_, { user }) => {
      const at = toApiTime(api.world.now());
      return { usage_count: 0, created_by_customer_id: Number(user.id), created_at: at, updated_at: at };
    },
    onChange: () => ({ updated_at: toApiTime(api.world.now()) }),
    search: ({ name, body }) => [name, body],
    perPage: 25,
    list: paged.items,
    show: ({ id, brandId, ...row }) => ({ ...row, id: Number(id), brand_id: Number(brandId) }),
  });

export const campaignsRoutes: AddRoutes[] = [addCampaigns, addTemplates];
