/*
 * Shows the brand's queue of banking tasks to those who may see it, and to others the reason why
 * they can't. The queue keeps its filters in the paged list: tabs set the status, two selects set
 * severity and owner, and each change goes through `setFilters`. Clicking a card stores that task,
 * which opens the drawer over the list. Cards and drawer get the same clock value, so they agree
 * on whether a task is overdue.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Roles } from "@/kernel/roles/roles";
import { useMay } from "@/kernel/roles/useMay";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useNow } from "@/kit/status/useNow";
import { FilterBar } from "@/kit/table/FilterBar";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { vaultActionCenterWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AccountGate } from "../../account/AccountGate";
import { ActionTaskCard } from "./ActionTaskCard";
import { tasksQuery, type ActionCentreTask } from "./task";
import { TaskDrawer } from "./TaskDrawer";

const { anchors } = vaultActionCenterWalkthrough;
/**
 * These values serve both as filter values and as endings of translation keys, so a new one needs
 * a text under `actionCenter.severity`. The owners below work the same way under
 * `actionCenter.owners`.
 */
const SEVERITIES = ["critical", "high", "medium", "low"];
const OWNERS = ["owner", "admin", "support"];

export function ActionCentrePage() {
  const { t } = useTranslation("banking", { keyPrefix: "actionCenter" });
  const brand = useOpenBrand();
  const { user } = useFrameNavigation().viewer;
  // The permission hook runs on every render, and no hook follows the early return, so the order
  // of hooks stays the same whichever branch is taken.
  if (useMay("brand.actionCentre"))
    return (
      <AccountGate section="action-center">
        <TaskQueue brandId={brand.id} />
      </AccountGate>
    );
  // Access has already been refused at this point; this only picks the explanation.
  const canUse = brand.isOwner || Roles.is_ks_support(user?.ksRole ?? "");
  // Lack of permission is named first. Someone who could use banking is told that it isn't enabled
  // or, if it is, that this page isn't available.
  const reason = !canUse ? "noPermission" : brand.isBankingEnabled ? "notAvailable" : "notEnabled";
  return (
    <DashboardSectionShell title={t("title")}>
      <Card>
        <EmptyState iconName="bank" titleAs="h2" title={t(`${reason}Title`)} description={t(`${reason}Body`)} />
      </Card>
    </DashboardSectionShell>
  );
}

function TaskQueue({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking");
  // The keys are the names the request uses, hence `owner_role`. An empty string stands for no
  // choice, and the queue starts with open tasks.
  const tasks = useShowMore(tasksQuery(brandId), { filters: { status: "open", severity: "", owner_role: "" } });
  const { status, severity, owner_role: owner } = tasks.filters;
  // Holds the task itself rather than its id, so the drawer keeps its content even if the row
  // leaves the list, as a task resolved from the open tab may.
  const [opened, setOpened] = useState<ActionCentreTask>();
  const nowMs = useNow(60_000);
  useWalkthrough(vaultActionCenterWalkthrough, { enabled: !!tasks.data });
  // Builds new objects on every call, which is why the selects find their current option by value
  // and not by identity.
  const optionsOf = (group: string, values: string[]) =>
    values.map((value) => ({ value, label: t(`actionCenter.${group}.${value}`) }));
  // A filter explains an empty list before the tab does: severity "high" on the resolved tab gives
  // "noMatch", and without filters that tab gives "noneResolved".
  const empty = severity || owner ? "noMatch" : status === "resolved" ? "noneResolved" : "noneOpen";

  return (
    <DashboardSectionShell
      title={t("actionCenter.title")}
      documentTitle={t("documentTitle.actionCenter")}
      subtitle={t("actionCenter.subtitle")}
      walkthroughId={anchors.intro}
    >
      <TabsGroup
        aria-label={t("actionCenter.facts.state")}
        tabs={optionsOf("tabs", ["open", "resolved"])}
        selectedValue={status}
        onChange={(chosen) => tasks.setFilters({ status: chosen })}
      />
      <FilterBar
        walkthroughId={anchors.filters}
        activeCount={[severity, owner].filter(Boolean).length}
        onClear={() => tasks.setFilters({ severity: "", owner_role: "" })}
      >
        <Select
          isClearable
          ariaLabel={t("actionCenter.facts.severity")}
          placeholder={t("actionCenter.facts.severity")}
          options={optionsOf("severity", SEVERITIES)}
          value={optionsOf("severity", SEVERITIES).find(({ value }) => value === severity) ?? null}
          onChange={(chosen) => tasks.setFilters({ severity: chosen?.value ?? "" })}
        />
        <Select
          isClearable
          ariaLabel={t("actionCenter.facts.owner")}
          placeholder={t("actionCenter.facts.owner")}
          options={optionsOf("owners", OWNERS)}
          value={optionsOf("owners", OWNERS).find(({ value }) => value === owner) ?? null}
          onChange={(chosen) => tasks.setFilters({ owner_role: chosen?.value ?? "" })}
        />
      </FilterBar>
      <div data-walkthrough={anchors.queue} className="tw:flex tw:flex-col tw:gap-3">
        <LoadState
          of={tasks}
          failedTitle={t("actionCenter.loadFailed")}
          empty={<EmptyState iconName="tick-circle" title={t(`actionCenter.empty.${empty}`)} />}
        >
          {(rows) =>
            rows.map((task) => <ActionTaskCard key={task.id} {...{ task, nowMs }} onOpen={() => setOpened(task)} />)
          }
        </LoadState>
        <ShowMoreButton of={tasks} />
      </div>
      {opened && <TaskDrawer {...{ brandId, nowMs }} listed={opened} onClose={() => setOpened(undefined)} />}
    </DashboardSectionShell>
  );
}
