/*
 * Lists the awards of a scope by status and lets a user mark them as given, undo that, or take
 * them back. The tabs, the two selects and the search all steer one paged list, whose meta also
 * supplies the counts on the tabs. Each award names the actions it allows, and the row offers just
 * those. Giving runs at once and can be undone from its toast, while the other two first ask for a
 * reason. After a write, everything below the scope's rewards path is refreshed, which moves
 * awards between tabs and corrects the counts.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { parse } from "@/kernel/api/record";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { showToast } from "@/kit/popups/toast";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { noted } from "@/kit/values/sentences";
import { prizeAnchors } from "@/kit/walkthrough/definitions/marketing";
import { rewardsPath, type PrizeScope } from "../prize-scope";
import {
  AWARD_STATUSES,
  AwardCounts,
  awardsQuery,
  metricOption,
  overviewQuery,
  prizeNameOf,
  refusalText,
  type PrizeAward,
} from "../prize-service";

/**
 * The input of the two writes that need a reason. The award travels with it, so a write doesn't
 * depend on what is selected when it runs.
 */
type Reasoned = { award: PrizeAward; reason: string };

/**
 * Bundles the three writes on an award. They share one path builder and one refresh, and differ in
 * their input and in what they say afterwards.
 */
function useAwardActions(scope: PrizeScope) {
  const { t } = useTranslation("prizes");
  const refreshes = { path: rewardsPath(scope) };
  // The action is the last part of the path, so its spelling must match the server's.
  const send = (action: string, { id }: PrizeAward, body: object, attempt: Attempt) =>
    apiClient.post(rewardsPath(scope, "awards", id, action), body, attempt);
  // Started from two places: the reason dialog, and the undo button in the toast that deliver
  // shows.
  const undo_delivery = useWrite({
    write: ({ award, reason }: Reasoned, attempt) => send("undo_delivery", award, { reason }, attempt),
    refreshes,
    success: t("toast.deliveryUndone"),
    // The failure is turned into text by refusalText, with this toast as the general wording to
    // fall back on.
    failure: (failure) => refusalText(failure, t("toast.deliveryUndoFailed")),
  });
  const cancel = useWrite({
    write: ({ award, reason }: Reasoned, attempt) => send("cancel", award, { reason }, attempt),
    refreshes,
    success: t("toast.awardCancelled"),
    failure: (failure) => refusalText(failure, t("toast.awardCancelFailed")),
  });
  // Takes the bare award, with no reason, so that the row button can pass its start function
  // directly as the click handler.
  const deliver = useWrite({
    write: (award: PrizeAward, attempt) => send("deliver", award, {}, attempt),
    refreshes,
    // Uses onSuccess in place of a success text because the toast needs a button tied to the award
    // just given. The undo sends a fixed, translated reason and doesn't open the dialog.
    onSuccess(_, award) {
      const onClick = () => undo_delivery.start({ award, reason: t("reasons.undoneFromToast") });
      showToast(t("toast.markedDelivered"), "success", { action: { label: t("actions.undo"), onClick } });
    },
    failure: (failure) => refusalText(failure, t("toast.markDeliveredFailed")),
  });
  // The keys equal the action names on purpose of lookup: the panel calls actions[asking.action],
  // so renaming one here breaks the dialog.
  return { deliver, undo_delivery, cancel };
}

/**
 * Holds the list, its filters and the one open question. The row button shows as loading only for
 * the award whose id is the pending input of deliver, so other rows stay usable.
 */
export function WinnersPanel({ scope }: { scope: PrizeScope }) {
  const { t } = useTranslation("prizes");
  const format = useFormat();
  // Until the overview arrives both lists are empty: the selects have no options, and awards
  // without a prize name of their own can't be named yet.
  const { prizes = [], metrics = [] } = useQuery(overviewQuery(scope)).data ?? {};
  // The list opens on awards that still wait for details. An empty string stands for a filter that
  // isn't set.
  const awards = usePagedList(awardsQuery(scope), { filters: { status: "pending_details", prize_id: "", metric: "" } });
  const { filters, setFilters } = awards;
  // The counts come with the list's answer and not from a request of their own.
  const { counts } = parse(AwardCounts, awards.meta);
  const actions = useAwardActions(scope);
  // The award and action awaiting a reason; undefined means that no dialog is open.
  const [asking, setAsking] = useState<{ action: "undo_delivery" | "cancel"; award: PrizeAward }>();
  // Status is left out because the tabs show it. With a prize chosen and no metric this is 1.
  const activeCount = [filters.prize_id, filters.metric].filter(Boolean).length;

  // Builds one select. A filter whose option isn't loaded shows as unset but keeps its value, and
  // clearing passes null, which is stored as an empty string.
  const filter = (name: "prize_id" | "metric", label: string, options: { value: string; label: string }[]) => (
    <Select
      isClearable
      ariaLabel={label}
      placeholder={label}
      options={options}
      value={options.find(({ value }) => value === filters[name]) ?? null}
      onChange={(option) => setFilters({ [name]: option?.value ?? "" })}
    />
  );

  const columns: DataTableColumn<PrizeAward>[] = [
    {
      key: "customer",
      title: t("awards.winner"),
      width: "minmax(220px, 3fr)",
      // Falls back from the name to the public name and then to a dash; the || also skips empty
      // strings.
      render: ({ customer }) => (
        <PersonCell variant="condensed" name={customer.name || customer.publicName || "—"} email={customer.email} />
      ),
    },
    {
      key: "prizeName",
      title: t("awards.prize"),
      width: "minmax(140px, 2fr)",
      isMobileSummary: true,
      render: (award) => prizeNameOf(award, prizes),
    },
    {
      key: "context",
      title: t("awards.how"),
      width: "minmax(140px, 2fr)",
      // A rank beats the source: with rank 2 the text comes from "ranked", whatever the source
      // says. Without a rank the source picks the text, and one that has no translation shows a
      // dash.
      render: ({ context: { source, value, rank }, belowTargetNow, subjectType }) => (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5">
          {t(`awards.source.${rank ? "ranked" : source}`, { value: format.number(value), rank, defaultValue: "—" })}
          {subjectType === "pack" && <Badge variant="silver" text={t("awards.pack")} />}
          {belowTargetNow && <Badge variant="pending" text={t("awards.belowTarget")} />}
        </div>
      ),
    },
    {
      key: "status",
      title: t("awards.status"),
      width: "minmax(150px, 1fr)",
      render: ({ status }) => (
        <StatusBadge status={status} texts="prizes:status" exceptions={{ cancelled: "danger" }} />
      ),
    },
  ];

  // LoadState is told that the list is never empty, so the table stays and shows its own empty
  // view. That view can tell a search or filter without matches from a status that has no awards.
  return (
    <div data-walkthrough={prizeAnchors.awards} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      <TabsGroup
        aria-label={t("awards.status")}
        tabs={AWARD_STATUSES.map((value) => {
          const name = t(`status.${value}`);
          // The number waits for the first answer, so a tab doesn't claim 0 while loading. A
          // status missing from the counts then shows 0.
          return { value, label: awards.data ? noted(name, format.number(counts[value] ?? 0)) : name };
        })}
        selectedValue={filters.status}
        onChange={(status) => setFilters({ status })}
      />
      <FilterBar
        search={{ ...awards.filterBar.search, placeholder: t("pickWinner.search") }}
        activeCount={activeCount}
        onClear={() => setFilters({ prize_id: "", metric: "" })}
      >
        {filter(
          "prize_id",
          t("awards.prize"),
          prizes.map(({ id, name }) => ({ value: id, label: name })),
        )}
        {filter(
          "metric",
          t("fields.metric"),
          metrics.map((metric) => metricOption(metric, t)),
        )}
      </FilterBar>
      <LoadState of={awards} isEmpty={() => false} failedTitle={t("error.awardsTitle")}>
        {() => (
          <DataTable
            {...awards.table}
            aria-label={t("tabs.winners")}
            columns={columns}
            emptyViewProps={{
              isSearched: !!awards.filterBar.search.value.trim() || activeCount > 0,
              emptyDataTitle: t("awards.emptyTitle"),
              emptyDataText: t("awards.emptyDescription"),
            }}
            getExpandedContent={(award) => <AwardDetails award={award} />}
            actionsWidth="180px"
            getRowActions={(award) =>
              award.allowedActions.includes("deliver")
                ? [
                    {
                      type: "button",
                      content: t("awards.deliver"),
                      buttonProps: {
                        "data-confirms": true,
                        isLoading: actions.deliver.pendingInput?.id === award.id,
                      },
                      onClick: actions.deliver.start,
                    },
                  ]
                : []
            }
            rowMenu={(award) =>
              (["undo_delivery", "cancel"] as const)
                .filter((action) => award.allowedActions.includes(action))
                .map((action) => ({
                  label: t(`awards.${action}.confirm`),
                  variant: action === "cancel" ? "danger" : "default",
                  // Only opens the question; the write starts when the reason is confirmed.
                  onClick: () => setAsking({ action, award }),
                }))
            }
          />
        )}
      </LoadState>
      {asking && (
        <ReasonDialog
          tone="danger"
          title={t(`awards.${asking.action}.title`)}
          body={t(`awards.${asking.action}.body`, {
            name: asking.award.customer.name,
            prize: prizeNameOf(asking.award, prizes),
          })}
          confirmLabel={t(`awards.${asking.action}.confirm`)}
          placeholder={t("fields.reasonPlaceholder")}
          onConfirm={(reason) => actions[asking.action]({ award: asking.award, reason })}
          onClose={() => setAsking(undefined)}
        />
      )}
    </div>
  );
}

/**
 * The expanded part of a row: the award's history beside the details given for it. Actions and
 * detail names without a translation appear as they are, so new ones from the server still show.
 * The delivery entry appears only when there is a delivery time, and leaves out the person when
 * none is known. History entries are keyed by position, as they carry no id here.
 */
function AwardDetails({ award: { details, history, deliveredAt, deliveredBy } }: { award: PrizeAward }) {
  const { t } = useTranslation("prizes", { keyPrefix: "awards" });
  const format = useFormat();
  return (
    <div className="tw:grid tw:items-start tw:gap-4 tw:md:grid-cols-2">
      <Timeline ariaLabel={t("historyTitle")}>
        {history.map(({ action, at, by, note }, place) => (
          <TimelineItem
            key={place}
            spacing="compact"
            title={t(`history.${action}`, { defaultValue: action })}
            timestamp={format.moment(at)}
            meta={by}
          >
            {note}
          </TimelineItem>
        ))}
      </Timeline>
      <DefinitionList>
        {Object.entries(details).map(([name, answer]) => (
          <DefinitionItem key={name} label={t(`details.${name}`, { defaultValue: name })}>
            {answer}
          </DefinitionItem>
        ))}
        {deliveredAt && (
          <DefinitionItem label={t("history.deliver")}>
            {[format.moment(deliveredAt), deliveredBy].filter(Boolean).join(" · ")}
          </DefinitionItem>
        )}
      </DefinitionList>
    </div>
  );
}
