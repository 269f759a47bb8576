/*
 * Serves the analyses of an account's commenters and what can be read from them: groups,
 * influencers and the network of ties. Each route passes through `accountFor`, which checks the
 * right and that the account belongs to the brand in the path. Groups are reached through an
 * analysis, and the network uses the last completed one. Influencers are taken from the present
 * comments and need no analysis.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type AddRoutes } from "../../api.ts";
import { paged, pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { accounts } from "../network/accounts.ts";
import { fans, seesCustomers, showFan } from "../network/fans.ts";
import { analyse, analyses, centralityOf, fansOf, friendGroups, influenceOf, tierOf } from "./friend-groups.ts";
import type { AnalysisRow, FriendGroupRow } from "./friend-groups.ts";

const PATH = "/api/brand/:brandId/social/graph";

const addGraph: AddRoutes = ({ app, world }) => {
  // The id is sent as a number and the brand is left out.
  const show = ({ id, brandId: _brandId, ...row }: AnalysisRow) => ({ ...row, id: Number(id) });

  // The id can be text from the query, a number from the body, or undefined when an analysis
  // wasn't found, hence `unknown`. `own` holds the account's analyses in the order of the table.
  function accountFor(c: Context, id: unknown) {
    const brand = brandFor(c, "brand.social.graph");
    const account = accounts(world).find(Number(id));
    if (account?.brandId !== brand.id) throw new Refusal(404, "This account doesn't exist any more");
    const own = analyses(world).all(({ account_id }) => account_id === Number(account.id));
    return { brand, account, own, user: userOf(c, world) };
  }
  // Without an analysis the id becomes NaN, which equals nothing, so the list is empty. The
  // largest groups come first.
  const groupsOf = (analysis: AnalysisRow | undefined) =>
    friendGroups(world)
      .all(({ analysis_id }) => analysis_id === Number(analysis?.id))
      .toSorted((a, b) => b.fanIds.length - a.fanIds.length);

  app.get(`${PATH}/analyses`, (c) => {
    const { own } = accountFor(c, c.req.query("account_id"));
    return c.json({ data: { items: own.toReversed().map(show) } });
  });

  app.post(`${PATH}/analyses`, async (c) => {
    const { account_id } = await readAttributes<{ account_id?: number }>(c);
    const { brand, account, own } = accountFor(c, account_id);
    const start = () => {
      if (account.status !== "active") throw new Refusal(422, "Reconnect this account first");
      // While an analysis is queued or running, that one is returned and no second one is started.
      const running = own.find(({ status }) => status === "queued" || status === "running");
      return { data: show(running ?? analyse(world, brand.id, Number(account.id))) };
    };
    return c.json(oncePerRequestKey(c, world, start), 201);
  });

  app.get(`${PATH}/analyses/:id/groups`, (c) => {
    const analysis = analyses(world).find(c.req.param("id"));
    // The analysis was looked up by its id alone. Passing its account through `accountFor` is what
    // refuses an analysis that belongs to another brand.
    const { user, brand } = accountFor(c, analysis?.account_id);
    const isNamed = seesCustomers(world, user, brand.id);
    // A group has at least two fans and so at least one tie, which keeps the average from dividing
    // by zero.
    const showGroup = (group: FriendGroupRow) => ({
      id: Number(group.id),
      label: group.label,
      size: group.fanIds.length,
      avg_strength: sum(group.ties, ({ strength }) => strength) / group.ties.length,
      members: group.fanIds.map((fan) => {
        const { username, name, profile_picture_url, customer_id } = fans(world).find(fan)!;
        const own = { social_user_id: fan, username, name, profile_picture_url };
        // A role that can't see customers gets null, the same as for a fan who isn't linked.
        return { ...own, centrality: centralityOf(group, fan), customer_id: isNamed ? customer_id : null };
      }),
    });
    const page = pageOf(groupsOf(analysis), c.req.query(), 12);
    return c.json(paged.items({ ...page, rows: page.rows.map(showGroup) }));
  });

  app.get(`${PATH}/influencers`, (c) => {
    const { account, user } = accountFor(c, c.req.query("account_id"));
    const { tier } = c.req.query();
    // Without a tier in the query, fans of any tier are kept, which means from 2,000 followers up.
    // Fans with an unknown count have no tier and drop out either way, so the sorting can rely on
    // a number.
    const found = fansOf(world, Number(account.id))
      .filter((fan) => (tier ? tierOf(fan) === tier : tierOf(fan)))
      .toSorted((a, b) => b.follower_count! - a.follower_count!);
    const page = pageOf(found, c.req.query(), 25);
    const rows = page.rows.map((fan) => ({
      ...showFan(world, fan, user),
      tier: tierOf(fan),
      influence_score: influenceOf(fan),
    }));
    return c.json(paged.items({ ...page, rows }));
  });

  app.get(`${PATH}/network`, (c) => {
    const { own, user } = accountFor(c, c.req.query("account_id"));
    // A later analysis that failed or still runs doesn't replace the last completed one. With none
    // completed, nodes and edges are empty.
    const groups = groupsOf(own.findLast(({ status }) => status === "completed"));
    // An analysis puts a fan into one group at most, so no node appears twice.
    const nodes = groups.flatMap(({ fanIds }) =>
      fanIds.map((id) => {
        const fan = fans(world).find(id)!;
        // `id` comes after the fan's own fields to make it the number that `source` and `target`
        // of the edges refer to.
        return { ...showFan(world, fan, user), id, tier: tierOf(fan), influence_score: influenceOf(fan) };
      }),
    );
    return c.json({ data: { nodes, edges: groups.flatMap(({ ties }) => ties) } });
  });
};

export const graphRoutes: AddRoutes[] = [addGraph];
