/*
 * Turns an insight from the report into a title, a body and perhaps an action. The insight's type
 * picks the wording, and its numbers and member names are formatted into one set of values that
 * the translations draw on. The naming helpers are shared with the card, table and panel, so a
 * member is called the same everywhere.
 */
import type { TFunction } from "i18next";
import type { Format } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import { formatRate, type PromoterInsight, type PromoterReportMember } from "./promoter-report";

const NAMES_SHOWN = 3;

type Named = Pick<PromoterReportMember, "firstName" | "lastName">;
type Wording = { key: string; action?: "inviteToBrandTeam" | "openTeam"; ticketsAre?: "recentTickets" };

/**
 * Partial, so that looking up a type not listed here gives undefined and falls back to the
 * "unknown" wording.
 */
const WORDINGS: Partial<Record<string, Wording>> = {
  promote_to_brand: { key: "promoteToBrand", action: "inviteToBrandTeam" },
  rising: { key: "rising", ticketsAre: "recentTickets" },
  fading: { key: "fading" },
  never_shared: { key: "neverShared", action: "openTeam" },
  former_still_selling: { key: "formerStillSelling", action: "inviteToBrandTeam", ticketsAre: "recentTickets" },
  concentration: { key: "concentration" },
  high_traffic_low_conversion: { key: "highTrafficLowConversion" },
  efficient_low_reach: { key: "efficientLowReach" },
  attributed_share: { key: "attributedShare" },
};

/**
 * Trimming copes with one missing name, and two missing names leave an empty string, which gets
 * the unnamed wording.
 */
export const memberNameOf = (t: TFunction, { firstName, lastName }: Named): string =>
  `${firstName} ${lastName}`.trim() || t("brandPromoters:member.unnamed");

/**
 * Keeps the order of the ids and skips those that aren't in the map.
 */
export const membersAbout = <Member>({ memberIds }: PromoterInsight, members: ReadonlyMap<string, Member>): Member[] =>
  memberIds.flatMap((id) => members.get(id) ?? []);

export function describePromoterInsight(
  t: TFunction,
  insight: PromoterInsight,
  members: ReadonlyMap<string, Named>,
  format: Format,
  days: number,
) {
  const say = (key: string, values: object) => t(`brandPromoters:insights.${key}`, { ...values });
  const found = membersAbout(insight, members);
  // Without a total of its own, the insight counts the members found.
  const count = insight.memberCount || found.length;
  const shown = found.slice(0, NAMES_SHOWN).map((member) => memberNameOf(t, member));
  const others = count - shown.length;
  // With 5 members and 3 names shown, the rest is 2 and is mentioned; with nobody left over, the
  // names are simply joined. If no id was found, only the number is given.
  const who = !shown.length
    ? say("someMembers", { count })
    : others > 0
      ? say("whoAndOthers", { names: shown.join(comma()), count: others })
      : format.and(shown);

  // Some types speak of recent tickets, so their {tickets} is filled from recentTickets.
  const { key, action, ticketsAre = "tickets" } = WORDINGS[insight.type] ?? { key: "unknown" };
  const values = {
    count,
    who,
    days,
    tickets: format.number(insight[ticketsAre]),
    recent: format.number(insight.recentTickets),
    prior: format.number(insight.priorTickets),
    active: format.number(insight.activeMembers),
    sellers: format.number(insight.membersWithSales),
    visits: format.number(insight.visits),
    brandTickets: format.number(insight.brandTickets),
    share: formatRate(format, insight.share, 0),
    median: formatRate(format, insight.medianConversionRate),
  };
  // An unknown type that concerns no members has a body of its own, which needs no count.
  const body = key === "unknown" && !count ? "bodyNoMembers" : "body";
  return { title: say(`${key}.title`, values), body: say(`${key}.${body}`, values), action };
}
