/*
 * Shows one promoter in a drawer: the commission that applies, the totals, what was not earned,
 * the earnings and the history of changes. The drawer loads the person and hands the loaded record
 * to the details, which mount the earnings only if there are totals. Within an event the earnings
 * are that event's entries; otherwise they are a list of events, each of which loads its entries
 * from its own path when opened. Closing the drawer and moving on to the change dialog both go
 * through the shared commission views.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { CommissionBalances, CommissionHistoryList, CommissionNotEarnedList } from "./commission-blocks";
import { CommissionTermsSummary, CommissionTotalsBlock } from "./commission-blocks";
import { commissionPath } from "../commission-paths";
import { promoterCommissionQuery, promoterEventsQuery } from "./commission-queries";
import type { CommissionEvent, PromoterCommissionPerson } from "./commission-records";
import { structureName } from "./describe-commission";
import { EarningsLinesTable } from "./EarningsLinesTable";
import { RowPages } from "../RowPages";
import { eventNameOf } from "../payouts/statement-records";
import { useTeamTenant } from "./useTeamTenant";
import { isChangeable } from "./PromotersCard";
import { useCommissionViews } from "./useCommissionViews";

/** What somebody has earned, event by event. An event opens to show its sales. */
function PromoterEvents({ customerId }: { customerId: string }) {
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  const format = useFormat();
  // The path is built with event scope whatever the tenant is, so the same function serves the
  // event's own page and each opened row of the wider list.
  const linesAt = (id: string) => (
    <EarningsLinesTable
      path={commissionPath({ scope: "event", id }, "promoters", customerId, "entries")}
      emptyTitle={t("drawer.nothingEarned")}
    />
  );
  // Within an event there is nothing to group by, so the entries show directly. This return has to
  // stay below the hooks, which must run in the same order on every render.
  if (tenant.scope === "event") return linesAt(tenant.id);

  const columns: DataTableColumn<CommissionEvent>[] = [
    {
      key: "eventName",
      title: t("drawer.event"),
      width: "minmax(200px, 3fr)",
      // The second note marks an event where this person has a commission set for that event
      // alone. Without such a setting, or with its mode at "default", the expression is falsy and
      // only the day is noted.
      render: (event) => (
        <NotedCell
          notes={[
            format.venueDay(event.eventStart),
            event.ownEvent && event.ownEvent.mode !== "default" && t("sources.person_event"),
          ]}
        >
          {eventNameOf(event)}
        </NotedCell>
      ),
    },
    {
      key: "balance",
      title: t("totals.balance"),
      align: "right",
      isMobileSummary: true,
      render: (event) => <CommissionBalances totals={event.totals} />,
    },
  ];
  // Rows are keyed by event id, and the same id picks the entries to show in the opened row.
  return (
    <RowPages
      source={promoterEventsQuery(tenant, customerId)}
      pageSize={10}
      aria-label={t("drawer.earnings")}
      mobileBreakpoint={480}
      columns={columns}
      getRowId={({ eventId }) => eventId}
      getExpandedContent={({ eventId }) => linesAt(eventId)}
      failedTitle={t("tab.loadFailedTitle")}
      empty={<EmptyState title={t("drawer.nothingEarned")} />}
    />
  );
}

/**
 * A person who can't be changed gets a callout with the reason: if they are on the team, it must
 * be the collective flag that rules them out, as isChangeable tests just these two. The person is
 * also passed to the translation, so its text can use their fields.
 */
function PromoterDetails({ promoter }: { promoter: PromoterCommissionPerson }) {
  const { t } = useTranslation("promoterCommission");
  const { person, commission, totals, notEarned, history } = promoter;
  // A person may have no structure. The heading then consists of the source alone, and a source
  // without a translation yields an empty string that is filtered out, so no stray separator is
  // left behind.
  const { structure, source } = commission;
  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <p className="tw:text-ink-soft">{person.email}</p>
      {!isChangeable(promoter) && (
        <Callout iconName="info">{t(person.onTeam ? "skipped.collectiveMember" : "skipped.notOnTeam", person)}</Callout>
      )}
      <Part title={t("change.label")}>
        <div>
          <p className="tw:font-medium">
            {[structure && structureName(structure), t(`sources.${source}`, "")].filter(Boolean).join(" · ")}
          </p>
          <CommissionTermsSummary terms={structure?.terms} currencies={structure?.currencies} />
        </div>
      </Part>
      <CommissionTotalsBlock totals={totals} emptyText={t("drawer.nothingEarned")} />
      <CommissionNotEarnedList notEarned={notEarned} />
      {totals.length > 0 && (
        <Part title={t("drawer.earnings")}>
          <PromoterEvents customerId={person.customerId} />
        </Part>
      )}
      <Part title={t("defaultDialog.history")}>
        <CommissionHistoryList history={history} emptyText={t("drawer.noHistory")} showScope />
      </Part>
    </div>
  );
}

export function PromoterDrawer({ customerId, canManage }: { customerId: string; canManage: boolean }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "drawer" });
  const views = useCommissionViews();
  // With a stale time of 0, opening the drawer refetches even when a cached copy exists; that copy
  // can show in the meantime.
  const promoter = useQuery({ ...promoterCommissionQuery(useTeamTenant(), customerId), staleTime: 0 });
  // Undefined until the first load succeeds. The title falls back to a general one until then, or
  // if the name is empty, and the footer's button waits for the data because isChangeable needs
  // it.
  const { data } = promoter;
  return (
    <Drawer
      open
      title={data?.person.name || t("title")}
      panelClassName="tw:w-[760px]"
      isBodyTabStop
      onClose={views.close}
      footer={
        data &&
        canManage &&
        isChangeable(data) && (
          <Button onClick={() => views.open("promoters", customerId, "change")}>{t("change")}</Button>
        )
      }
    >
      <LoadState of={promoter} failedTitle={t("loadFailed")}>
        {(loaded) => <PromoterDetails promoter={loaded} />}
      </LoadState>
    </Drawer>
  );
}
