/*
 * Serves a brand's feed of social activity, a page at a time, with the fan and the post that an
 * entry is about. arrange filters and orders the rows, then show joins fan and post to those on
 * the page.
 */
import type { AddRoutes } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { paged } from "../../paging.ts";
import { fromApiTime } from "../../times.ts";
import { activities } from "../network/activity.ts";
import { fans, seesCustomers, showFan } from "../network/fans.ts";
import { posts } from "../network/posts.ts";

/**
 * What can be answered, by type of activity, and under which kind of subject. Types that aren't
 * listed have no subject.
 */
const ANSWERED = { comment: "comment", mention: "mention", story_mention: "mention", message: "thread" } as const;

const addFeed: AddRoutes = (api) => {
  addResource(api, {
    path: "brand/:brandId/social/activity",
    table: activities,
    may: "brand.social.activity",
    only: ["list"],
    filters: ["account_id", "subject_id"],
    // Without types, no type is left out. subject_type matches the type itself or its subject:
    // "mention" finds story mentions too, and "thread" finds messages. The order is reversed, so
    // the last entries come first.
    arrange(rows, { query }) {
      const types = query.types?.split(",");
      const isAsked = ({ type }: (typeof rows)[number]) =>
        (types?.includes(type) ?? true) &&
        (!query.subject_type || query.subject_type === type || query.subject_type === subjectTypeOf(type));
      return rows.filter(isAsked).toReversed();
    },
    perPage: 25,
    list: paged.cursor,
    // An entry without a post, or whose fan isn't found, is still shown without it. A viewer who
    // may not see customers gets is_customer as false. A fan is new for less than seven days: at
    // exactly seven, no longer.
    show({ brandId: _brandId, social_user_id, post_id, ...row }, { world, user }) {
      const [fan, post] = [fans(world).find(social_user_id), posts(world).find(post_id ?? undefined)];
      return {
        ...row,
        subject_type: subjectTypeOf(row.type),
        fan: fan && {
          ...showFan(world, fan, user),
          social_user_id,
          is_customer: seesCustomers(world, user, fan.brandId) && fan.customer_id !== null,
          is_new: Number(world.now()) - fromApiTime(fan.first_seen_at) < 7 * DAY,
        },
        post: post && {
          type: post.media_kind === "photo" ? "image" : post.media_kind,
          caption_excerpt: post.payload.caption.slice(0, 120),
          thumbnail_url: post.payload.media[0]?.url,
          permalink: `${world.origin}/_outside/social/${post.account_id}`,
        },
      };
    },
  });
};

const subjectTypeOf = (type: string) => (type in ANSWERED ? ANSWERED[type as keyof typeof ANSWERED] : null);

export const activityRoutes: AddRoutes[] = [addFeed];
