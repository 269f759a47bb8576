/*
 * Adds up what the exhibitors' staff have collected and lists it by exhibitor. One overview query
 * feeds both the totals and the rows. A click on a row only sets the open record's id, and the
 * drawer is rendered from that id, so an address that names an exhibitor opens the same drawer as
 * a click.
 */
import { useQuery } from "@tanstack/react-query";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { StatStrip } from "@/kit/display/StatStrip";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { leadsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLeadLabels } from "../useLeadLabels";
import { ExhibitorLeadsDrawer } from "./ExhibitorLeadsDrawer";
import { leadOverviewQuery, type LeadExhibitor } from "./exhibitor-leads";

/**
 * Each name is a numeric field of `LeadExhibitor`, the key of a total and a column, and part of a
 * label's key. A new entry needs the field and a label under `overview`.
 */
const FIGURES = ["leads", "contactable", "emailsSent", "registered"] as const;

/** What the booth staff of each exhibitor have collected, and what came of it. */
export function LeadsView() {
  const { eventId } = useWorkspace();
  // The id comes from the address, so it can be any text. The drawer below opens only for digits
  // without a leading zero: "1" and "108" pass, while "-1", "0", "01" and "abc" open nothing.
  const opened = useOpenRecord("exhibitor");
  const { t, countLabel } = useLeadLabels();
  const column = useColumn<LeadExhibitor>();
  // The totals are summed from these rows: exhibitors with 4, 0 and 7 leads give 11.
  const overview = useQuery(leadOverviewQuery(eventId));
  // Waits for the data, because the anchors for the results and the list are inside `LoadState`
  // and aren't on the page before.
  useWalkthrough(leadsWalkthrough, { enabled: !!overview.data });
  // "leads" has its text under `overview.leadsColumn`; the others use their own name, such as
  // `overview.registered`.
  const labelOf = (figure: (typeof FIGURES)[number]) => t(`overview.${figure === "leads" ? "leadsColumn" : figure}`);
  const empty = <EmptyState title={t("overview.noExhibitorsTitle")} description={t("overview.noExhibitorsBody")} />;
  return (
    <DashboardSectionShell subtitle={t("overview.subtitle")}>
      <LoadState of={overview} empty={empty}>
        {(exhibitors) => (
          <>
            <div data-walkthrough={leadsWalkthrough.anchors.results}>
              <StatStrip
                items={FIGURES.map((figure) => ({
                  key: figure,
                  label: labelOf(figure),
                  value: countLabel(exhibitors.reduce((total, each) => total + each[figure], 0)),
                }))}
              />
            </div>
            <DataTable
              aria-label={t("overview.title")}
              data-walkthrough={leadsWalkthrough.anchors.list}
              data={exhibitors}
              getRowId={({ id }) => id}
              initialSort={{ key: "leads", direction: "desc" }}
              onRowClick={({ id }) => opened.open(id)}
              columns={[
                {
                  key: "companyName",
                  title: t("overview.exhibitor"),
                  sortable: true,
                  width: "minmax(200px, 3fr)",
                  render: ({ companyName }) => <span className="tw:font-medium tw:text-ink">{companyName}</span>,
                },
                ...FIGURES.map((figure) =>
                  column.count(figure, labelOf(figure), { isMobileSummary: figure === "leads" }),
                ),
              ]}
            />
          </>
        )}
      </LoadState>
      {/^[1-9]\d*$/.test(opened.id ?? "") && (
        <ExhibitorLeadsDrawer key={opened.id} eventId={eventId} exhibitorId={opened.id!} onClose={opened.close} />
      )}
    </DashboardSectionShell>
  );
}
