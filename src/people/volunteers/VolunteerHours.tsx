/*
 * Shows what volunteers have worked, as totals and as a searchable table, and lists the reward
 * rules that can be handed out. Two queries feed it: the hours decide whether the page is loading,
 * failed or empty, while the programme only adds the rules. Choosing a rule puts it into state,
 * which opens the reward dialog for it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { searchFor } from "@/kit/values/typed-search";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import { VolunteerRewardDialog } from "./VolunteerRewardDialog";
import { programmeQuery, volunteerHoursQuery, type RewardRule, type VolunteerWork } from "./volunteering";

/**
 * Adds up one numeric field over the rows and gives 0 for none. Rows with 4, 2.5 and 0 hours make
 * 6.5.
 */
const sumOf = (rows: VolunteerWork[], field: "hours" | "worked" | "noShows") =>
  rows.reduce((total, row) => total + row[field], 0);

/** What each volunteer has given, and the thanks for it. */
export function VolunteerHours() {
  const { t, format } = useVolunteeringLabels();
  const { eventId, canManage, canExport, permissions } = useWorkspace();
  const hours = useQuery(volunteerHoursQuery(eventId));
  // An empty list stands in until the programme has loaded, and also if it fails. The rewards card
  // is then left out, but the hours stay usable, since LoadState watches only the hours query.
  const rewards = useQuery(programmeQuery(eventId)).data?.rewards ?? [];
  const { downloadHours } = useVolunteerProgrammeActions(eventId);
  const { filterBar } = useListAddress({}).controls;
  const column = useColumn<VolunteerWork>();
  // The rule whose dialog is open, or undefined when none is. Setting it needs canManage, but that
  // alone doesn't allow giving: the dialog gets canGive separately, from the role.
  const [given, setGiven] = useState<RewardRule>();
  // Only the table is narrowed, and only by full name. The totals above it are summed over all
  // people, so a search doesn't change them.
  const isFound = searchFor(filterBar.search.value);
  // Shared by the total and the table column, so that hours read the same in both places.
  const hoursText = (value: number) => t("hours.hoursCell", { hours: format.number(value) });

  // The download is offered only to those who may export and once at least one row has arrived, so
  // it is absent while loading and on an empty list.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        canExport &&
        !!hours.data?.length && (
          <Button
            variant="tertiary"
            startIcon={<Icon name="download" />}
            title={t("hours.downloadHint")}
            isLoading={downloadHours.isPending}
            onClick={() => downloadHours.start()}
          >
            {t("hours.download")}
          </Button>
        )
      }
    >
      <LoadState
        of={hours}
        loading={<LoadingPanel title={t("hours.loading")} />}
        failedTitle={t("errors.loadTitle")}
        empty={<EmptyState iconName="users" title={t("hours.emptyTitle")} description={t("hours.emptyBody")} />}
      >
        {(people) => (
          <>
            <StatStrip
              items={[
                { key: "volunteers", label: t("hours.totals.volunteers"), value: format.number(people.length) },
                { key: "worked", label: t("hours.totals.worked"), value: hoursText(sumOf(people, "hours")) },
                { key: "noShows", label: t("hours.totals.noShows"), value: format.number(sumOf(people, "noShows")) },
              ]}
            />
            {rewards.length > 0 && (
              <Card title={t("hours.rewards")}>
                <RecordList>
                  {rewards.map((rule) => (
                    <RecordRow
                      key={rule.key}
                      title={rule.label}
                      notes={t("rewards.rule", { count: rule.shiftsNeeded })}
                    >
                      {canManage && (
                        <Button size="sm" variant="tertiary" className="tw:*:max-w-full" onClick={() => setGiven(rule)}>
                          {t("hours.giveRewards", { label: rule.label })}
                        </Button>
                      )}
                    </RecordRow>
                  ))}
                </RecordList>
              </Card>
            )}
            <FilterBar search={{ ...filterBar.search, placeholder: t("hours.search") }} />
            <DataTable
              aria-label={t("views.hours")}
              data={people.filter(({ fullName }) => isFound(fullName))}
              getRowId={({ volunteerId }) => volunteerId}
              initialSort={{ key: "hours", direction: "desc" }}
              emptyViewProps={{ emptyDataTitle: t("applications.emptyFiltered") }}
              columns={[
                {
                  key: "fullName",
                  title: t("hours.name"),
                  sortable: true,
                  width: "minmax(200px, 3fr)",
                  // The volunteer's own rewards are renamed to held because the outer rewards are
                  // the rules, and both are needed: a held reward has just a key and a state, and
                  // its label is looked up in the rules by that key. A key without a loaded rule
                  // gets an empty label, but its badge still says whether the reward is given or
                  // earned. For example, two held rewards of which one is "given" make one success
                  // badge and one in the other variant.
                  render: ({ fullName, rewards: held }) => (
                    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
                      <span className="tw:font-medium tw:text-ink">{fullName}</span>
                      {held.map(({ key, state }) => (
                        <Badge
                          key={key}
                          size="small"
                          variant={state === "given" ? "success" : "orin"}
                          text={labelled(
                            rewards.find((rule) => rule.key === key)?.label ?? "",
                            t(state === "given" ? "hours.rewardGiven" : "hours.rewardEarned"),
                          )}
                        />
                      ))}
                    </div>
                  ),
                  // The cell mixes the name with badges, so the plain name is supplied for
                  // copying.
                  copyValueNormalizer: ({ fullName }) => fullName,
                },
                {
                  key: "worked",
                  title: t("hours.worked"),
                  sortable: true,
                  width: "minmax(140px, 2fr)",
                  // With 3 worked, 5 assigned and 1 open, the cell tells 3 and 5 and adds the note
                  // about a missing checkout. With 0 open the note is false and nothing is added.
                  render: ({ worked, assigned, open }) => (
                    <NotedCell notes={open > 0 && t("hours.noCheckout")}>
                      {t("hours.shiftsCell", { worked, assigned })}
                    </NotedCell>
                  ),
                },
                column.count("hours", t("hours.given"), {
                  isMobileSummary: true,
                  // Renamed to total, as hours already means the query in this component. The
                  // column is still keyed by "hours", which is also the key of the initial sort,
                  // so whoever gave most stands first.
                  render: ({ hours: total }) => hoursText(total),
                }),
                column.count("noShows", t("hours.noShows")),
              ]}
            />
          </>
        )}
      </LoadState>
      {given && (
        <VolunteerRewardDialog
          eventId={eventId}
          rule={given}
          canGive={permissions.role === "admin"}
          onClose={() => setGiven(undefined)}
        />
      )}
    </DashboardSectionShell>
  );
}
