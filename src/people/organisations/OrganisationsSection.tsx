/*
 * Lists the organisations for those who manage the event, and tells others that they have no
 * access. ListSection does the drawing: it gets the collection and calls back for the form, the
 * drawer, the columns and the steps of a row. Archiving is handled here, with a question first
 * where people are already named. The same totals serve that question and the column of passes.
 */
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { NotedCell } from "@/kit/table/NotedCell";
import { organisationsWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { organisations, type Organisation } from "../organisations";
import { useOrganisationLabels } from "../useOrganisationLabels";
import { AllowanceLine } from "../AllowanceLine";
import { OrganisationDrawer } from "./OrganisationDrawer";
import { OrganisationForm } from "./OrganisationForm";

/** Outside teams, which name their own people. */
export function OrganisationsSection() {
  const { t } = useOrganisationLabels();
  const { canManage, sectionName } = useWorkspace();
  // The list is a component of its own, so its hooks, with the reading of the organisations, run
  // only for those who may manage.
  if (canManage) return <OrganisationList />;
  return (
    <DashboardSectionShell title={sectionName("organisations")}>
      <EmptyState iconName="security" title={t("noAccess.title")} description={t("noAccess.body")} />
    </DashboardSectionShell>
  );
}

/** All that an organisation may name, as one allowance. */
function totalOf({ allowances }: Organisation) {
  // One allowance without a limit lifts the limit from the whole: quotas of 10 and 5 give 15, but
  // 10 and null give null. Without allowances this is true and the quota becomes 0, so the column
  // looks at their number first.
  const hasLimit = allowances.every(({ quota }) => quota !== null);
  // Only a quota can be null here. It counts as 0, but that sum is then left unused, because
  // hasLimit is false.
  const sum = (key: "quota" | "named" | "remaining") => allowances.reduce((total, each) => total + (each[key] ?? 0), 0);
  return { quota: hasLimit ? sum("quota") : null, named: sum("named"), remaining: sum("remaining") };
}

function OrganisationList() {
  const { t, kindLabel, statusLabel } = useOrganisationLabels();
  const { sectionName } = useWorkspace();
  const { rows, change } = useCollection(organisations);
  // The question shows only where its dialog is drawn, which is why it is passed to ListSection as
  // a child.
  const { confirm, dialog } = useConfirm();
  const { anchors } = organisationsWalkthrough;
  useWalkthrough(organisationsWalkthrough);
  // The filter offers the kinds that are in use, each once, and not all the known ones as the form
  // does.
  const kinds = [...new Set(rows.map(({ kind }) => kind))];
  async function setArchived(organisation: Organisation, archived: boolean): Promise<void> {
    const question = {
      title: t("drawer.archiveTitle", { name: organisation.name }),
      message: t("drawer.archiveBody"),
      confirmLabel: t("drawer.archive"),
    };
    // The order of the tests decides who is asked. Restoring stops at the first, and archiving
    // with nobody named at the second, so both go on without a question. With 3 people named the
    // question comes, and a no leaves the organisation as it was.
    if (archived && totalOf(organisation).named > 0 && !(await confirm(question))) return;
    await change(organisation, { archived });
  }

  // Counts what is still open: of three items with one done, 2. The column sorts by this number
  // and puts it into words when drawn, with 0 reading as done.
  const neededBy = ({ stillNeeded }: Organisation) => stillNeeded.filter(({ done }) => !done).length;
  return (
    <ListSection
      of={organisations}
      title={sectionName("organisations")}
      subtitle={t("subtitle")}
      walkthroughId={anchors.header}
      addWalkthroughId={anchors.add}
      data-walkthrough={anchors.list}
      empty={{ iconName: "team", title: t("empty.title"), hint: t("empty.body") }}
      add={t("actions.add")}
      form={(organisation, { onClose }) => <OrganisationForm organisation={organisation} onClose={onClose} />}
      drawer={(organisation, does) => <OrganisationDrawer organisation={organisation} {...does} />}
      stepsOf={(organisation) => [
        {
          label: t(organisation.archived ? "drawer.restore" : "drawer.archive"),
          // Turns the present state round, so one step both archives and restores, in keeping with
          // its label.
          onClick: () => void setArchived(organisation, !organisation.archived),
        },
      ]}
      views={[
        { value: "active", label: statusLabel("active"), has: ({ archived }) => !archived },
        { value: "archived", label: statusLabel("archived"), has: ({ archived }) => archived },
      ]}
      searched={({ name, contactName, contactEmail, contactPhone }) => [name, contactName, contactEmail, contactPhone]}
      filters={[
        {
          name: "kind",
          label: t("form.kind"),
          any: t("list.anyKind"),
          options: kinds.map((value) => ({ value, label: kindLabel(value) })),
          valueOf: ({ kind }) => kind,
        },
      ]}
      noMatches={t("empty.noMatchTitle")}
      noneInView={t("empty.noneInView")}
      initialSort={{ key: "name", direction: "asc" }}
      columns={[
        {
          key: "name",
          title: t("form.name"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          render: ({ name, kind }) => (
            <NotedCell notes={kindLabel(kind)}>
              <span className="tw:font-medium tw:text-ink">{name}</span>
            </NotedCell>
          ),
        },
        {
          key: "contactName",
          title: t("list.contact"),
          sortable: true,
          width: "minmax(130px, 1.5fr)",
          // The email stands in where there is no name. Blank contacts are saved as null, which is
          // what this relies on: an empty string would count as a name and leave the cell blank.
          value: ({ contactName, contactEmail }) => contactName ?? contactEmail ?? "—",
        },
        {
          key: "passes",
          title: t("drawer.passes"),
          width: "minmax(200px, 2fr)",
          // The total is taken only where there are allowances. Without this test, an organisation
          // with none would seem to have a limit of 0.
          render: (organisation) =>
            organisation.allowances.length ? <AllowanceLine allowance={totalOf(organisation)} /> : "—",
        },
        {
          key: "needed",
          title: t("drawer.stillNeeded"),
          sortable: true,
          isMobileSummary: true,
          value: neededBy,
          render: (organisation) =>
            neededBy(organisation) ? t("list.needed", { count: neededBy(organisation) }) : t("stillNeeded.done"),
        },
      ]}
    >
      {dialog}
    </ListSection>
  );
}
