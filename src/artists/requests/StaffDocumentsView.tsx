/*
 * Switches between three panes about staff documents: the people and what they lack, the
 * requirements, and the induction. One table of components drives both the tabs and the pane that
 * is rendered, and the chosen tab is kept by the address hook. The people pane loads everybody
 * with their needs, filters by name and puts those who lack the most first. Clicking a row opens
 * that person's drawer by reference, and the record is looked up again in the loaded data on each
 * render.
 */
import { useQuery } from "@tanstack/react-query";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useStaying } from "@/kernel/lists/useStaying";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { searchFor } from "@/kit/values/typed-search";
import { staffDocumentsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffDocumentsLabels } from "../useStaffDocumentsLabels";
import { InductionPane } from "./InductionPane";
import { PersonDocumentsDrawer } from "./PersonDocumentsDrawer";
import { RequirementsPane } from "./RequirementsPane";
import { lacksDocument, staffPeopleQuery, type StaffPerson } from "./staff-documents";

const { anchors } = staffDocumentsWalkthrough;
/**
 * The keys serve as tab values, and their order is the order of the tabs. A further pane needs a
 * key here and a label under the same key in the view.
 */
const PANES = { people: PeoplePane, requirements: RequirementsPane, induction: InductionPane };

/** What people need for their shifts, and who lacks it. */
export function StaffDocumentsView() {
  const { t } = useStaffDocumentsLabels();
  // Two labels carry a walkthrough anchor on the tab itself, which is there whichever pane is
  // open. The anchor for people sits on the table inside its pane.
  const labels = {
    people: t("people.who"),
    requirements: <span data-walkthrough={anchors.requirements}>{t("views.requirements")}</span>,
    induction: <span data-walkthrough={anchors.induction}>{t("views.induction")}</span>,
  };
  // `Object.keys` is typed as plain strings, so the cast is needed to look up the labels by key.
  const panes = (Object.keys(PANES) as (keyof typeof PANES)[]).map((value) => ({ value, label: labels[value] }));
  // Falls back to the people pane when the hook gives no tab.
  const [pane = "people", setPane] = useAddressTab(panes, undefined, "pane");
  useWalkthrough(staffDocumentsWalkthrough);
  // The capital letter matters: JSX would take a lower-case name for an HTML element.
  const Pane = PANES[pane];
  return (
    <>
      <TabsGroup aria-label={t("title")} tabs={panes} selectedValue={pane} onChange={setPane} />
      <Pane />
    </>
  );
}

/**
 * Serves as a number when sorting and as a yes or no in `rows.some`, where 0 means that nothing is
 * lacking.
 */
const lackCount = ({ needs }: StaffPerson): number => needs.filter(lacksDocument).length;

function PeoplePane() {
  const { t, dateLabel, needLabel } = useStaffDocumentsLabels();
  const people = useQuery(staffPeopleQuery(useWorkspace().eventId));
  // There are no filters to keep, so of these controls only the search is read here.
  const { filterBar } = useListAddress({ filters: {} }).controls;
  const opened = useOpenRecord("person");
  // Found by `ref` in the current data, so after a refetch the drawer gets the new record and not
  // the row that was clicked. Until the data is there the search gives undefined.
  const open = useStaying(
    people.data?.find(({ ref }) => ref === opened.id),
    opened.id,
  );
  // Built once per render from the search text, then applied to each person's name.
  const isFound = searchFor(filterBar.search.value);
  // `every` is true for an empty list, so having no people at all counts as empty, just like
  // having people without needs. If there are needs but nobody lacks a document, the callout
  // appears above the table. People without needs are left out of the rows. Lacking counts of 0, 3
  // and 1 come out as 3, 1, 0, equal counts keep their order, and the loaded array itself isn't
  // reordered.
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")} walkthroughId={anchors.header}>
      <LoadState
        of={people}
        failedTitle={t("errors.loadTitle")}
        isEmpty={(rows) => rows.every(({ needs }) => !needs.length)}
        empty={<EmptyState iconName="notes" title={t("people.noneAsked")} description={t("people.noneAskedHint")} />}
      >
        {(rows) => (
          <>
            {!rows.some(lackCount) && (
              <Callout iconName="tick-circle">
                <strong>{t("people.emptyTitle")}</strong> {t("people.emptyBody")}
              </Callout>
            )}
            <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("people.search") }} />
            <DataTable
              aria-label={t("title")}
              data-walkthrough={anchors.people}
              data={rows
                .filter(({ name, needs }) => needs.length > 0 && isFound(name))
                .toSorted((one, other) => lackCount(other) - lackCount(one))}
              getRowId={({ ref }) => ref}
              onRowClick={({ ref }) => opened.open(ref)}
              columns={[
                {
                  key: "name",
                  title: t("people.name"),
                  sortable: true,
                  width: "minmax(180px, 2fr)",
                  render: ({ name }) => <span className="tw:font-medium tw:text-ink">{name}</span>,
                },
                {
                  key: "documents",
                  title: t("people.documents"),
                  isMobileSummary: true,
                  width: "minmax(220px, 3fr)",
                  // One badge for each need, with title and state in its text, so a row tells
                  // which document is missing without opening the drawer.
                  render: ({ needs }) => (
                    <span className="tw:flex tw:flex-wrap tw:gap-1">
                      {needs.map(({ requirementId, title, state }) => (
                        <StatusBadge
                          key={requirementId}
                          size="small"
                          status={state}
                          text={t("people.need", { title, state: needLabel(state) })}
                          exceptions={{ expired: "danger" }}
                        />
                      ))}
                    </span>
                  ),
                },
                {
                  key: "firstDay",
                  title: t("people.firstDay"),
                  sortable: true,
                  width: "minmax(130px, 1fr)",
                  // Takes the first of the person's first days in text order. Rows without needs
                  // were filtered out above, so there is an entry to take. `toSorted` works on a
                  // copy and leaves the needs in their own order.
                  value: ({ needs }) => needs.map(({ firstDay }) => firstDay).toSorted()[0],
                  // Has to pick the same day as `value` does, or the label would disagree with the
                  // value given for the column.
                  render: ({ needs }) => dateLabel(needs.map(({ firstDay }) => firstDay).toSorted()[0]),
                },
              ]}
            />
          </>
        )}
      </LoadState>
      {open && <PersonDocumentsDrawer person={open} onClose={opened.close} />}
    </DashboardSectionShell>
  );
}
