/*
 * Opens one member of the report in a side panel. The top is drawn at once from the member that
 * the caller already holds, while a second query, for the same filters, brings the results by
 * event and the team memberships. The event table takes its result columns from the hook that the
 * members table uses too, so both show results alike. Each membership then becomes a row with its
 * scope, role, dates and present state.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { comma } from "@/kit/values/sentences";
import { memberNameOf } from "./describe-insight";
import { TeamStatusCell } from "./member-cells";
import { formatRate, promoterDetailQuery } from "./promoter-report";
import type {
  PromoterMembership,
  PromoterReportEvent,
  PromoterReportFilters,
  PromoterReportMember,
} from "./promoter-report";
import { CELL_NOTE, useResultColumns } from "./result-columns";

interface MemberPanelProps {
  member: PromoterReportMember;
  /**
   * The currency that the member's revenue is already in; nothing is converted here.
   */
  currency: string;
  /**
   * These have to be the filters that the member's own figures were loaded with, or the totals at
   * the top and the events beneath would cover different sales.
   */
  filters: PromoterReportFilters;
  onClose: () => void;
}

/** One member's results by event, and their history in the teams. */
export function MemberPanel({ member, currency, filters, onClose }: MemberPanelProps) {
  const { t } = useTranslation("brandPromoters");
  const format = useFormat();
  const brand = useOpenBrand();
  // Only the events and memberships wait for this; a failure here leaves the name, figures and
  // team status readable.
  const detail = useQuery(promoterDetailQuery(brand.id, member.customerId, filters));
  const name = memberNameOf(t, member);
  const count = member.eventsWithSales;

  // Each key also picks its label, as visits does with table.visits, and the order here is the
  // order in the strip.
  const figures = {
    visits: format.number(member.visits),
    tickets: format.number(member.tickets),
    revenue: format.money(member.revenue, currency),
    conversion: formatRate(format, member.conversionRate),
  };
  // The hook inside has to run on each render, also before the detail is there; until then it gets
  // an empty list of unconverted currencies.
  const columns = [
    {
      key: "name",
      title: t("detail.event"),
      width: "minmax(180px, 2fr)",
      // An event with no name is told apart by its id.
      render: (event: PromoterReportEvent) => (
        <div>
          {event.name || t("detail.unnamedEvent", { id: event.eventId })}
          <div className={CELL_NOTE}>{t(event.onTeam ? "detail.onEventTeam" : "detail.notOnEventTeam")}</div>
        </div>
      ),
    },
    ...useResultColumns<PromoterReportEvent>(currency, detail.data?.promoter.unconverted ?? []),
  ];

  // The upgrade hint needs the status "event" and sales at two events or more; one event isn't
  // enough. Memberships are keyed by their place in the list, so their rows shouldn't start to
  // hold state of their own.
  return (
    <RecordPanel
      title={name}
      onClose={onClose}
      actions={
        <Button as={Link} to={`/brand/${brand.id}/team`} variant="tertiary">
          {t("detail.openTeam")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-2">
          <span className="tw:text-ink-soft tw:wrap-anywhere">
            {member.accountDeleted ? t("member.accountDeleted") : member.email}
          </span>
          <TeamStatusCell member={member} />
        </div>
        <StatStrip
          items={Object.entries(figures).map(([key, value]) => ({ key, label: t(`table.${key}`), value }))}
          caption={`${t("detail.ordersCount", { count: member.orders })} · ${t("detail.eventsWithSales", { count })}`}
        />
        {member.status === "event" && count > 1 && (
          <Callout iconName="info">{t("detail.upgradeHint", { name, count })}</Callout>
        )}
        <LoadState of={detail} loading={<LoadingPanel label={t("detail.loading")} />}>
          {({ promoter: { events, memberships, unconverted } }) => (
            <>
              <Card
                title={t("detail.eventsTitle")}
                subtitle={
                  unconverted.length > 0 && t("tiles.revenueUnconverted", { currencies: unconverted.join(comma()) })
                }
              >
                <DataTable
                  aria-label={t("detail.eventsTitle")}
                  columns={columns}
                  data={events}
                  getRowId={(event) => event.eventId}
                  emptyViewProps={{
                    emptyDataTitle: t("detail.noEventsTitle"),
                    emptyDataText: t("detail.noEventsBody"),
                  }}
                />
              </Card>
              <Card title={t("detail.membershipsTitle")} contentClassName="tw:flex tw:flex-col tw:gap-3">
                {!memberships.length && <p className="tw:text-ink-soft">{t("detail.noMemberships")}</p>}
                {memberships.map((membership, place) => (
                  <PromoterMembershipRow key={place} membership={membership} />
                ))}
              </Card>
            </>
          )}
        </LoadState>
      </div>
    </RecordPanel>
  );
}

function PromoterMembershipRow({ membership }: { membership: PromoterMembership }) {
  const { t } = useTranslation("brandPromoters");
  const format = useFormat();
  const { scope, scopeName, role, joinedAt, removedAt, active } = membership;
  // Joins only what is there, so no separator is left hanging: "A", false and "B" give "A · B".
  const line = (...parts: (string | false)[]) => parts.filter(Boolean).join(" · ");
  // An empty date is returned as it is and dropped by line, so format.day never gets one.
  const dated = (key: string, at: string) => at && t(`detail.${key}`, { date: format.day(at) });
  // A scope or role with no translation shows as its raw value, and the scope's name is added only
  // for an event or a tour. The badge looks at active first, whatever the dates say. An inactive
  // membership counts as removed if it has a removal date; without one, its access is off.
  return (
    <div className="tw:flex tw:items-center tw:justify-between tw:gap-3">
      <div className="tw:min-w-0">
        {line(
          t(`detail.scope.${scope}`, { defaultValue: scope }),
          (scope === "event" || scope === "tour") && scopeName,
        )}
        <div className={CELL_NOTE}>
          {line(
            role && t(`roles.${role}`, { defaultValue: role }),
            dated("joined", joinedAt),
            dated("removed", removedAt),
          )}
        </div>
      </div>
      <Badge
        size="small"
        variant={active ? "success" : "silver"}
        text={t(
          active ? "detail.membershipActive" : removedAt ? "detail.membershipRemoved" : "detail.membershipAccessOff",
        )}
      />
    </div>
  );
}
