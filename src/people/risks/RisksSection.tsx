import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { taskDueState } from "@/workspace/days";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffingLabels } from "../useStaffingLabels";
import { DraftRisksDialog } from "./DraftRisksDialog";
import { RiskDrawer } from "./RiskDrawer";
import { RiskForm } from "./RiskForm";
import { bandOf, RISK_BANDS, RISK_LOOKS, risks as riskList, scoreOf, type Risk } from "./risks";
import { RiskScore } from "./RiskScore";
import { useRiskSteps } from "./useRiskSteps";

const needsReview = ({ reviewDate, status }: Risk) =>
  taskDueState({ dueDate: reviewDate, done: status === "closed" }).state === "overdue";

export function RisksSection() {
  const { t, categories, categoryLabel } = useStaffingLabels();
  const mayEdit = useWorkspace().canManage;
  const risks = useCollection(riskList);
  const stepsOf = useRiskSteps();
  const column = useColumn<Risk>();
  const { filters, setFilters, filterBar, isNarrowed } = useListAddress({
    filters: { category: "", band: "" },
  }).controls;
  const views = (["active", "all"] as const).map((value) => ({ value, label: t(`risks.views.${value}`) }));
  const [view, setView] = useAddressTab(views, undefined, "view");
  const [openId, setOpenId] = useState<string>();
  const [edited, setEdited] = useState<Risk | "new">();
  const [isDrafting, setDrafting] = useState(false);
  const open = risks.rows.find(({ id }) => id === openId);

  const words = filterBar.search.value.trim().toLowerCase();
  const isShown = (risk: Risk) =>
    (view === "all" || risk.status !== "closed") &&
    (!filters.category || risk.category === filters.category) &&
    (!filters.band || bandOf(risk) === filters.band) &&
    [risk.title, risk.description, risk.ownerName].some((text) => text.toLowerCase().includes(words));

  const bands = RISK_BANDS.map((value) => ({ value, label: t(`riskBands.${value}`) }));
  const draftAction = {
    label: t("risks.askOrin"),
    startIcon: "sparkle" as const,
    onClick: () => setDrafting(true),
  };
  const addButton = (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
      {t("risks.add")}
    </Button>
  );

  return (
    <DashboardSectionShell
      title={t("risks.title")}
      subtitle={t("risks.subtitle")}
      actions={mayEdit && addButton}
      secondaryActions={mayEdit ? [draftAction] : undefined}
    >
      <LoadState
        of={risks}
        empty={
          <EmptyState iconName="warning" title={t("risks.emptyTitle")} description={mayEdit && t("risks.emptyBody")} />
        }
      >
        {(rows) => (
          <>
            <TabsGroup aria-label={t("risks.title")} tabs={views} selectedValue={view} onChange={setView} />
            <FilterBar {...filterBar}>
              <Select
                ariaLabel={t("risks.form.category")}
                placeholder={t("risks.allCategories")}
                isClearable
                options={categories}
                value={categories.find(({ value }) => value === filters.category) ?? null}
                onChange={(option) => setFilters({ category: option?.value ?? "" })}
              />
              <Select
                ariaLabel={t("risks.form.score")}
                placeholder={t("risks.allScores")}
                isClearable
                options={bands}
                value={bands.find(({ value }) => value === filters.band) ?? null}
                onChange={(option) => setFilters({ band: option?.value ?? "" })}
              />
            </FilterBar>
            <DataTable
              aria-label={t("risks.title")}
              data={rows.filter(isShown)}
              getRowId={({ id }) => id}
              initialSort={{ key: "score", direction: "desc" }}
              emptyViewProps={{ emptyDataTitle: t(isNarrowed ? "risks.noMatches" : "risks.noneOpen") }}
              columns={[
                {
                  key: "title",
                  title: t("risks.columns.risk"),
                  sortable: true,
                  width: "minmax(240px, 4fr)",
                  render: ({ title, category, source }) => (
                    <NotedCell notes={[category && categoryLabel(category), source === "orin" && t("risks.fromOrin")]}>
                      <span className="tw:font-medium tw:text-ink">{title}</span>
                    </NotedCell>
                  ),
                },
                {
                  key: "score",
                  title: t("risks.columns.score"),
                  sortable: true,
                  isMobileSummary: true,
                  value: scoreOf,
                  render: (risk) => <RiskScore risk={risk} />,
                },
                {
                  key: "ownerName",
                  title: t("risks.columns.owner"),
                  sortable: true,
                  width: "minmax(130px, 1.5fr)",
                  render: ({ ownerName }) => ownerName || t("risks.noOwner"),
                },
                column.venueDay("reviewDate", t("risks.columns.review"), {
                  render: (risk) => <ReviewDay risk={risk} />,
                }),
                {
                  key: "status",
                  title: t("risks.columns.status"),
                  sortable: true,
                  render: ({ status }) => (
                    <StatusBadge status={status} texts="eventStaffing:riskStatuses" exceptions={RISK_LOOKS} />
                  ),
                },
              ]}
              onRowClick={({ id }) => setOpenId(id)}
              rowMenu={
                mayEdit
                  ? (risk) => [{ label: t("actions.edit"), onClick: () => setEdited(risk) }, ...stepsOf(risk)]
                  : undefined
              }
            />
          </>
        )}
      </LoadState>
      {open && (
        <RiskDrawer risk={open} mayEdit={mayEdit} onEdit={() => setEdited(open)} onClose={() => setOpenId(undefined)} />
      )}
      {edited && <RiskForm risk={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
      {isDrafting && <DraftRisksDialog onClose={() => setDrafting(false)} />}
    </DashboardSectionShell>
  );
}

function ReviewDay({ risk }: { risk: Risk }) {
  const { t, format } = useStaffingLabels();
  return <NotedCell notes={needsReview(risk) && t("risks.reviewDue")}>{format.venueDay(risk.reviewDate)}</NotedCell>;
}
