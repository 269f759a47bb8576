/*
 * Switches between the list of a brand's content plans and a single open plan, depending on the
 * plan id that `useOpenRecord` reports. Opening a row, closing a plan and finishing a new one all
 * work by changing that id, so no copy of the open plan is kept in state here. The one piece of
 * local state is whether the dialog for a new plan is showing. The list itself brings paging,
 * filters and search from `usePagedList` and passes row clicks and the wish for a new plan up to
 * the tab.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useColumn } from "@/kernel/lists/columns";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useFormat } from "@/kernel/format/useFormat";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import type { PostComposerProps } from "../publish/composer/PostComposer";
import type { SocialPublishingAccount } from "../publish/publishing-accounts";
import { CONTENT_PLAN_STATUSES, plansQuery, type ContentPlan } from "./content-plan";
import { PlanForm } from "./PlanForm";
import { PlanView } from "./PlanView";

interface PlanTabProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  /**
   * Just handed through to the open plan, whose ideas can be turned into posts; the list has no
   * use for it.
   */
  compose: (composer: Pick<PostComposerProps, "initialValues">) => void;
}

/** The brand's content plans, or the one that the address names. */
export function PlanTab({ brandId, accounts, compose }: PlanTabProps) {
  const goOn = useGoOn();
  // The name "plan" has to match the parameter that `onCreated` writes into the address below, or
  // a new plan wouldn't open after saving.
  const opened = useOpenRecord("plan");
  // Kept here and not in the list, so the dialog isn't tied to whether the list or a plan is on
  // screen.
  const [isCreating, setCreating] = useState(false);
  // The key joins brand and plan, so a change of either mounts the view afresh and drops dialogs,
  // suggestions and other state that belonged to the former plan. PlanForm gets no `plan` here,
  // which makes it create one. After that the address is given a search with just the tab and the
  // new id, which leaves out the list's filters and page.
  return (
    <>
      {opened.id ? (
        <PlanView
          key={`${brandId} ${opened.id}`}
          plan={{ brandId, planId: opened.id }}
          accounts={accounts}
          compose={compose}
          onClose={opened.close}
        />
      ) : (
        <PlanList brandId={brandId} onOpen={opened.open} onCreate={() => setCreating(true)} />
      )}
      {isCreating && (
        <PlanForm
          brandId={brandId}
          accounts={accounts}
          // Behind it the list is whole again, with the new plan on its first page.
          onCreated={({ id }) => void goOn({ search: `?tab=plan&plan=${id}` })}
          onClose={() => setCreating(false)}
        />
      )}
    </>
  );
}

interface PlanListProps {
  brandId: string;
  /**
   * Takes text, as ids in the address are text; the numeric id of a row is converted on click.
   */
  onOpen: (planId: string) => void;
  onCreate: () => void;
}

function PlanList({ brandId, onOpen, onCreate }: PlanListProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const format = useFormat();
  const column = useColumn<ContentPlan>();
  // An empty string means that a filter is off. The prefix differs from the "idea_" that PlanView
  // uses for its pages, which keeps the settings of the two lists apart.
  const plans = usePagedList(plansQuery(brandId), { filters: { status: "", event_id: "" }, prefix: "plan_" });
  const { filters, setFilters, filterBar } = plans;
  // Serves both as the filter's options and to find the chosen one. Clearing the select sets the
  // filter back to "", for which no option is found, so the placeholder shows.
  const statuses = CONTENT_PLAN_STATUSES.map((value) => ({ value, label: t(`planStatuses.${value}`) }));
  // Two kinds of emptiness are told apart. When `plans.isEmpty` holds, the filter bar and the
  // header's button are left out and the empty state offers the only button for a new plan.
  // Otherwise the table stays, and if no row matches the filters it says so itself, with the
  // filters still there to be loosened.
  return (
    <>
      <SectionHeader
        title={t("title")}
        subtitle={t("subtitle")}
        actions={
          !plans.isEmpty && (
            <Button variant="tertiary" startIcon={<Icon name="plus" />} onClick={onCreate}>
              {t("newPlan")}
            </Button>
          )
        }
      />
      {!plans.isEmpty && (
        <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("search") }}>
          <Select
            ariaLabel={t("filters.status")}
            placeholder={t("filters.all")}
            isClearable
            options={statuses}
            value={statuses.find(({ value }) => value === filters.status) ?? null}
            onChange={(option) => setFilters({ status: option?.value ?? "" })}
          />
          <EventPicker
            brandId={brandId}
            ariaLabel={t("filters.event")}
            placeholder={t("filters.anyEvent")}
            isClearable
            value={filters.event_id}
            onChange={(event_id: string) => setFilters({ event_id })}
          />
        </FilterBar>
      )}
      <LoadState
        of={plans}
        failedTitle={t("loadFailed")}
        isEmpty={() => plans.isEmpty}
        empty={
          <EmptyState
            iconName="calendar-2"
            title={t("empty.title")}
            description={t("empty.description")}
            actions={
              <Button variant="tertiary" onClick={onCreate}>
                {t("empty.cta")}
              </Button>
            }
          />
        }
      >
        {() => (
          <DataTable
            {...plans.table}
            aria-label={t("title")}
            emptyViewProps={{ emptyDataTitle: t("noMatches") }}
            onRowClick={({ id }) => onOpen(String(id))}
            columns={[
              {
                key: "title",
                title: t("columns.plan"),
                width: "minmax(220px, 3fr)",
                isPrimaryTextColor: true,
                // The event's name goes beneath the title as a note; a plan without an event
                // passes undefined.
                render: ({ title, event }) => <NotedCell notes={event?.name}>{title}</NotedCell>,
              },
              {
                key: "days",
                title: t("columns.days"),
                width: "minmax(160px, 1.5fr)",
                render: ({ startsOn, endsOn }) => format.dayRange(startsOn, endsOn),
              },
              {
                key: "objective",
                title: t("columns.goal"),
                width: "minmax(150px, 1.5fr)",
                // Uses the same text keys as the form's objective field, so a goal reads alike in
                // both places. A new objective needs its text there.
                render: ({ objective }) => t(`form.objectives.${objective}`),
              },
              {
                key: "status",
                title: t("columns.status"),
                isMobileSummary: true,
                // Shares its text keys with the status filter above.
                render: ({ status }) => <StatusBadge status={status} text={t(`planStatuses.${status}`)} />,
              },
              column.moment("updatedAt", t("columns.updated"), { sortable: false }),
            ]}
          />
        )}
      </LoadState>
    </>
  );
}
