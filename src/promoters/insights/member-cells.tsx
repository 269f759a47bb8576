/*
 * Renders two cells of a member's row in the promoter report: the standing in the team, and the
 * ticket trend between two time windows. Both take the parsed member and show a badge with a small
 * note below it. The only figures worked out here are the sum of active memberships and the
 * percentage of change.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { comma } from "@/kit/values/sentences";
import type { PromoterReportMember } from "./promoter-report";
import { CELL_NOTE } from "./result-columns";

type OfMember = { member: PromoterReportMember };

const STACK = "tw:flex tw:flex-col tw:items-start tw:gap-0.5";
const STATUS_TONES = { brand: "success", event: "orin", former: "silver" } as const;

export function TeamStatusCell({ member }: OfMember) {
  const { t } = useTranslation("brandPromoters");
  const format = useFormat();
  // An empty role stays empty, so that it drops out of the notes. A role without a translation is
  // shown as its own code.
  const roleName = (role: string) => role && t(`roles.${role}`, { defaultValue: role });
  const roles = member.eventRoles.map(roleName).join(comma());
  const count = member.activeEventMemberships + member.activeTourMemberships;
  // The notes for all three statuses are built, then the member's status picks one list. Missing
  // parts are falsy and are filtered out before joining, so no stray separator is left.
  const notes = {
    brand: [roleName(member.brandRole), member.viaParentBrand && t("detail.viaParentBrand")],
    event: [t(roles ? "member.eventTeams" : "member.eventTeamsNoRoles", { count, roles })],
    former: [member.leftAt && t("member.leftOn", { date: format.day(member.leftAt) })],
  }[member.status];
  return (
    <div className={STACK}>
      <Badge size="small" variant={STATUS_TONES[member.status]} text={t(`status.${member.status}`)} />
      <span className={CELL_NOTE}>{notes.filter(Boolean).join(" · ")}</span>
    </div>
  );
}

export function PromoterMomentumCell({ member }: OfMember) {
  const { t } = useTranslation("brandPromoters", { keyPrefix: "momentum" });
  const format = useFormat();
  const [recent, prior] = [member.recent.tickets, member.prior.tickets];
  // Going from 8 prior tickets to 10 recent ones gives 100 * 2 / 8 = 25, shown with a plus sign.
  // With 0 prior tickets the division gives Infinity or NaN, but the badge then shows the text for
  // "none" or "new" instead.
  const change = format.percent((100 * (recent - prior)) / prior, {
    maximumFractionDigits: 0,
    signDisplay: "exceptZero",
  });
  const tone = recent === prior ? "silver" : recent > prior ? "success" : "danger";
  return (
    <div className={STACK}>
      <Badge size="small" variant={tone} text={!recent ? t("none") : !prior ? t("new") : change} />
      <span className={CELL_NOTE}>{t("windows", { recent: format.number(recent), prior: format.number(prior) })}</span>
    </div>
  );
}
