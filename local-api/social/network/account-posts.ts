/*
 * Lists the published posts of one account, the latest first, each with its number of comments.
 * The brand is checked along with the account, so another brand's account id gives an empty list.
 */
import type { Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";
import { comments } from "./comments.ts";
import { posts } from "./posts.ts";

/** What an account has published, for choosing among it. */
export function addAccountPosts({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/campaigns/media", (c) => {
    const brand = brandFor(c, "brand.social.campaigns");
    // Without account_id this is NaN, which equals nothing, so the list comes back empty rather
    // than showing all accounts.
    const accountId = Number(c.req.query("account_id"));
    const items = posts(world)
      .all((post) => post.brandId === brand.id && post.account_id === accountId && post.status === "published")
      .toSorted((a, b) => b.published_at!.localeCompare(a.published_at!))
      .map(({ id, external_id, media_kind, payload, published_at, like_count }) => ({
        id: Number(id),
        external_id,
        media_type: media_kind,
        caption: payload.caption,
        permalink: null,
        media_url: payload.media[0]?.url ?? null,
        thumbnail_url: null,
        posted_at: published_at,
        like_count,
        comments_count: comments(world).all(({ post_id }) => post_id === Number(id)).length,
      }));
    return c.json({ data: { items } });
  });
}
