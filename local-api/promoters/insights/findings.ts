// What stands out among a team's results.
import { sum } from "../../rows.ts";

/**
 * One member's results. The status values "former" and "event" steer the findings below, and
 * recent is weighed against prior to see who rises or fades.
 */
export interface MemberResults {
  customer_id: string;
  status: string;
  /** Their job is to sell: nobody expects a link of the door staff. */
  is_promoter: boolean;
  visits: number;
  tickets: number;
  events_with_sales: number;
  conversion_rate: number | null;
  recent: { tickets: number };
  prior: { tickets: number };
}

const ENOUGH_VISITS = 20;
const ENOUGH_TICKETS = 5;

/**
 * With an even number of values this takes the upper of the middle two: 1, 2, 3, 4 gives 3. An
 * empty list gives 0.
 */
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

/** `members` stand best first. */
export function findingsOf(members: MemberResults[], brand_tickets: number) {
  // Former members are left out here only; they still count among the sellers, the visited and the
  // totals.
  const active = members.filter(({ status }) => status !== "former");
  const sellers = members.filter(({ tickets }) => tickets > 0);
  const visited = members.filter(({ visits }) => visits >= ENOUGH_VISITS);
  const tickets = sum(members, (one) => one.tickets);
  const usualRate = median(visited.map((one) => one.conversion_rate ?? 0));
  const usualVisits = median(visited.map((one) => one.visits));
  const top = sellers.slice(0, 3);
  // Without tickets this is NaN, but the concentration finding needs five sellers before it looks
  // at the share.
  const topShare = sum(top, (one) => one.tickets) / tickets;
  // Somebody else must still be selling for a drop to count as fading, so a lull across the whole
  // team isn't held against each member.
  const keptSelling = (but: MemberResults) => sellers.some((one) => one !== but && one.recent.tickets > 0);

  // Gives false when nobody fits, which the filter at the end removes. At most 20 ids are listed,
  // while the count and the sums cover everybody who fits.
  const about = (type: string, severity: string, who: MemberResults[], figures = {}) =>
    who.length > 0 && {
      type,
      severity,
      member_ids: who.slice(0, 20).map((one) => one.customer_id),
      member_count: who.length,
      figures: {
        tickets: sum(who, (one) => one.tickets),
        visits: sum(who, (one) => one.visits),
        recent_tickets: sum(who, (one) => one.recent.tickets),
        prior_tickets: sum(who, (one) => one.prior.tickets),
        median_conversion_rate: usualRate,
        ...figures,
      },
    };
  // At least 5 tickets and at least double: 6 against 3 is far ahead, 6 against 4 isn't, nor is 4
  // against 0.
  const isFarAhead = (more: { tickets: number }, less: { tickets: number }) =>
    more.tickets >= ENOUGH_TICKETS && more.tickets >= 2 * less.tickets;

  // One member can appear in several findings. Rates are measured against the median of those with
  // 20 visits or more: if it is 0.04, efficient means above 0.08 and low conversion below 0.02.
  return [
    about(
      "promote_to_brand",
      "opportunity",
      active.filter((one) => one.status === "event" && one.events_with_sales > 1),
    ),
    about(
      "rising",
      "opportunity",
      active.filter((one) => isFarAhead(one.recent, one.prior)),
    ),
    about(
      "efficient_low_reach",
      "opportunity",
      visited.filter((one) => one.conversion_rate! > 2 * usualRate && one.visits < usualVisits),
    ),
    about(
      "fading",
      "warning",
      active.filter((one) => isFarAhead(one.prior, one.recent) && keptSelling(one)),
    ),
    about(
      "former_still_selling",
      "warning",
      members.filter((one) => one.status === "former" && one.recent.tickets > 0),
    ),
    about(
      "high_traffic_low_conversion",
      "warning",
      visited.filter((one) => one.conversion_rate! < usualRate / 2 && one.visits >= usualVisits),
    ),
    about("concentration", "warning", sellers.length >= 5 && topShare >= 0.7 ? top : [], {
      share: topShare,
      members_with_sales: sellers.length,
    }),
    about(
      "never_shared",
      "info",
      active.filter((one) => one.is_promoter && !one.visits && !one.tickets),
      { active_members: active.length },
    ),
    tickets > 0 && {
      type: "attributed_share",
      severity: "info",
      figures: { share: tickets / brand_tickets, tickets, brand_tickets },
    },
  ].filter((finding) => !!finding);
}
