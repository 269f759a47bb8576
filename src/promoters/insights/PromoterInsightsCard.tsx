/*
 * Draws the report's insights as a grid of short notes, each with a severity badge, wording, some
 * members to open and perhaps a link to the team page. An insight carries only member ids, so the
 * card first indexes the report's members by id and passes that map to each item. The item gets
 * its text from describePromoterInsight and its people from membersAbout, both over the same map.
 * A click on a person goes back up through onOpen.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { AskOrinButton } from "@/assistant/AskOrinButton";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { brandPromotersWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { describePromoterInsight, memberNameOf, membersAbout } from "./describe-insight";
import type { PromoterInsight, PromoterReport, PromoterReportMember } from "./promoter-report";

/**
 * Any further members are only counted, so a large group doesn't fill the card.
 */
const CHIPS_SHOWN = 4;
/**
 * Badge variants by severity. A new severity needs an entry here as well as a translation.
 */
const TONES = { opportunity: "success", warning: "pending", info: "orin" } as const;

type OnOpen = { onOpen: (member: PromoterReportMember) => void };

export function PromoterInsightsCard({ report, period, onOpen }: OnOpen & { report: PromoterReport; period: string }) {
  const { t } = useTranslation("brandPromoters");
  const brand = useOpenBrand();
  // Built once for the whole card, so that the items don't each search the member list.
  const members = new Map(report.members.map((member) => [member.customerId, member]));
  // A function, so the text is put together when the button calls for it. A brand without a
  // display name goes by its id.
  const buildPrompt = () => t("orin.prompt", { brand: brand.displayName || brand.id, period: t(`period.${period}`) });
  // Insights are keyed by their place in the list, so an item shouldn't hold state that has to
  // follow its insight.
  return (
    <Card
      title={t("insights.title")}
      rightAction={<AskOrinButton label={t("insights.askOrin")} buildPrompt={buildPrompt} />}
      data-walkthrough={brandPromotersWalkthrough.anchors.insights}
    >
      {report.insights.length ? (
        <ul className="tw:grid tw:gap-x-8 tw:gap-y-5 tw:lg:grid-cols-2">
          {report.insights.map((insight, place) => (
            <PromoterInsightItem key={place} {...{ insight, members, onOpen }} days={report.momentumWindowDays} />
          ))}
        </ul>
      ) : (
        <EmptyState iconName="info" title={t("insights.emptyTitle")} description={t("insights.emptyBody")} />
      )}
    </Card>
  );
}

type ItemProps = OnOpen & { insight: PromoterInsight; members: Map<string, PromoterReportMember>; days: number };

function PromoterInsightItem({ insight, members, days, onOpen }: ItemProps) {
  const { t } = useTranslation("brandPromoters");
  const brand = useOpenBrand();
  const { title, body, action } = describePromoterInsight(t, insight, members, useFormat(), days);
  // Ids that the report doesn't know are dropped before the cut, so they don't use up a chip.
  const chips = membersAbout(insight, members).slice(0, CHIPS_SHOWN);
  // Counted from the insight's own total, so members without a chip for lack of a record are
  // included: a total of 10 with 4 chips leaves 6, and a total of 3 with one unknown leaves 1.
  // Zero or less shows nothing.
  const more = insight.memberCount - chips.length;
  // The lower row appears only for chips or an action; a remaining count alone doesn't bring it
  // up. In each chip the visible name is hidden from screen readers, which get the full "open
  // member" wording instead.
  return (
    <li className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <Badge size="small" variant={TONES[insight.severity]} text={t(`insights.severity.${insight.severity}`)} />
        <h3 className="tw:text-base tw:font-semibold">{title}</h3>
      </div>
      <p className="tw:text-ink-soft">{body}</p>
      {(chips.length > 0 || action) && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-1">
          {chips.map((member) => {
            const name = memberNameOf(t, member);
            return (
              <Button
                key={member.customerId}
                variant="ghost"
                size="sm"
                startIcon={<InlineAvatar name={name} size={20} ariaHidden />}
                onClick={() => onOpen(member)}
              >
                <span aria-hidden>{name}</span>
                <span className="tw:sr-only">{t("insights.openMember", { name })}</span>
              </Button>
            );
          })}
          {more > 0 && (
            <span className="tw:mr-1 tw:text-sm tw:text-ink-soft">{t("insights.moreMembers", { count: more })}</span>
          )}
          {action && (
            <Button as={Link} to={`/brand/${brand.id}/team`} variant="tertiary" size="sm">
              {t(`insights.actions.${action}`)}
            </Button>
          )}
        </div>
      )}
    </li>
  );
}
