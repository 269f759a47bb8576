import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { FilterBar } from "@/kit/table/FilterBar";
import { foundTabs } from "@/kit/tabs/found-tabs";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { searchFor } from "@/kit/values/typed-search";
import type { Collection, WorkspaceRecord } from "./collection";
import { CSV_COLUMNS } from "./csv-columns";
import { useWorkspaceExport } from "./list-export";
import { NotesAbout } from "./NotesAbout";
import type { Subject } from "./subject";
import { useCollection } from "./useCollection";
import { useListImport } from "./sheets/useListImport";
import { useWorkspace } from "./useWorkspace";
import { useRemoval, type RemovalWords } from "./useRemoval";

interface ListFilter<Row> {
  /** Its name in the address. */
  name: string;
  label: string;
  /** "All categories" */
  any: string;
  options: { value: string; label: string }[];
  /** A row with several values is found by each of them. */
  valueOf: (row: Row) => string | readonly string[] | null;
  walkthroughId?: string;
}

interface OpenedRecordActions {
  onClose: () => void;
  onEdit: () => void;
  /** Asks first. */
  onDelete: () => void;
}

export interface ListSectionProps<Row extends WorkspaceRecord>
  extends
    Pick<DashboardSectionShellProps, "subtitle" | "walkthroughId">,
    Pick<DataTableProps<Row>, "columns" | "initialSort" | "getExpandedContent" | "selection" | "data-walkthrough"> {
  of: Collection<Row>;
  title: string;
  /** One of its page's views: the title stands above the page's tabs, and only the buttons here. */
  isView?: boolean;
  /** Shown in place of the list while there is nothing in it; only who may add something reads the hint. */
  empty: { iconName?: IconName; title: string; hint?: string };
  /** The texts in which a search looks; without them there is no search. */
  searched?: (row: Row) => (string | null | undefined)[];
  filters?: ListFilter<Row>[];
  /** Tabs over the same list, such as the open records and all of them, each with what it says above its rows. */
  views?: { value: string; label: string; has?: (row: Row) => boolean; above?: ReactNode }[];
  /** Their name in the address, where "view" says which list of the section is open. */
  viewsParameter?: string;
  viewsWalkthroughId?: string;
  /** Said where search and filters find nothing, and where the view has nothing by itself. */
  noMatches?: string;
  noneInView?: string;

  /** Who works in the workspace may edit its lists, unless the section has a right of its own. */
  mayEdit?: boolean;
  /** The primary button's text. */
  add?: string;
  addWalkthroughId?: string;
  secondaryActions?: Actions;
  /** Buttons of other pieces, beside the primary one. */
  actions?: ReactNode;
  /** Adds a record, or edits this one. */
  form?: (row: Row | undefined, does: OpenedRecordActions) => ReactNode;
  /** A record's page, where it has one: a press on its row leads there. */
  pageOf?: (row: Row) => string;
  /** The opened record's name in the address, where it isn't the records' kind. */
  openedAs?: string;
  /** Shows a record, where a press on its row doesn't lead to the form at once. */
  drawer?: (row: Row, does: OpenedRecordActions) => ReactNode;
  /** What else can be done with a record, between "Edit" and "Delete". */
  stepsOf?: (row: Row) => Actions;
  /** Opens the notes about a record by its menu, where it has no page or drawer that shows them. */
  notesOf?: (row: Row) => { subject: Subject; name: string };
  /** Said before a file is chosen, where not all that it says can count. */
  importNote?: string;
  /** What a new record from a file is, unless that says otherwise. */
  importedAs?: Partial<Row>;
  /** A file changes nobody's status who is in the list already: others decide on it. */
  importKeepsStatus?: boolean;
  /** What is asked before a record is deleted, and said afterwards. */
  removal?: (row: Row) => RemovalWords;

  /** Something else that the list can't be shown without, while it isn't there. */
  unread?: Loadable<unknown>;
  /** Stands above the list, and above its empty view too. */
  above?: ReactNode;
  /** The section's other dialogs. */
  children?: ReactNode;
}

/**
 * A section that is one list of the workspace: its title with "Add", the list with search, filters and tabs, and the
 * opened record, which is in the address. Lists with columns for spreadsheets can be downloaded and imported.
 */
export function ListSection<Row extends WorkspaceRecord>(props: ListSectionProps<Row>) {
  const {
    of,
    title,
    empty,
    searched,
    filters = [],
    views = [],
    add,
    form,
    pageOf,
    drawer,
    removal,
    stepsOf,
    notesOf,
  } = props;
  const navigate = useNavigate();
  const { t } = useTranslation();
  const workspace = useWorkspace();
  const mayEdit = props.mayEdit ?? workspace.canManage;
  const { canExport, openExport } = useWorkspaceExport();
  const list = useCollection(of);
  const imports = useListImport(of, {
    note: props.importNote,
    usual: props.importedAs,
    keepsStatus: props.importKeepsStatus,
  });
  const address = useListAddress({ filters: Object.fromEntries(filters.map(({ name }) => [name, ""])) }).controls;
  const [view, setView] = useAddressTab(views, undefined, props.viewsParameter ?? "view");
  const opened = useOpenRecord(props.openedAs ?? of.kind);
  const [edited, setEdited] = useState<Row | "new">();
  const [noted, setNoted] = useState<Row>();

  const typed = searched ? address.filterBar.search.value.trim() : "";
  const isFound = searchFor(typed);
  const found = list.rows.filter(
    (row) =>
      filters.every(
        ({ name, valueOf }) => !address.filters[name] || [valueOf(row)].flat().includes(address.filters[name]!),
      ) &&
      (!typed || isFound(...searched!(row))),
  );
  const foundIn = ({ has }: { has?: (row: Row) => boolean }) => (has ? found.filter(has) : found);
  const { above: aboveView, ...shownView } = views.find(({ value }) => value === view) ?? {};
  const shown = foundIn(shownView);
  const noRows = (!address.isNarrowed && props.noneInView) || props.noMatches || t("noResults");
  const open = useOpenRow(list.rows, opened.id);
  const sheet = of.path.replaceAll("-", "_");
  const isInSheets = sheet in CSV_COLUMNS;

  const { remove, dialog: removalDialog } = useRemoval(list, (row: Row) => removal!(row));

  const actionsOn = (row: Row | undefined, onClose: () => void): OpenedRecordActions => ({
    onClose,
    onEdit: () => setEdited(row),
    onDelete: () => {
      onClose();
      if (row) remove(row);
    },
  });
  const press =
    (pageOf && ((row: Row) => void navigate(pageOf(row)))) ??
    (drawer ? ({ id }: Row) => opened.open(id) : mayEdit && form ? setEdited : undefined);
  const closeForm = () => setEdited(undefined);
  const notes = noted && notesOf?.(noted);
  const inForm = edited === "new" ? undefined : edited;

  const menuOf = (row: Row): Actions => [
    form && { label: t("edit"), onClick: () => setEdited(row) },
    notesOf && { label: t("eventManagement:notes.title"), onClick: () => setNoted(row) },
    ...(stepsOf?.(row) ?? []),
    removal && { label: removal(row).label ?? t("delete"), variant: "danger", onClick: () => remove(row) },
  ];

  return (
    <DashboardSectionShell
      title={props.isView ? undefined : title}
      subtitle={props.subtitle}
      walkthroughId={props.walkthroughId}
      secondaryActions={[
        ...(props.secondaryActions ?? []),
        isInSheets && mayEdit && imports.action,
        isInSheets &&
          canExport &&
          shown.length > 0 && {
            label: t("eventManagement:crew.download"),
            startIcon: "download",
            onClick: () =>
              openExport(
                sheet,
                shown.map(({ id }) => id),
              ),
          },
      ]}
      actions={
        <>
          {props.actions}
          {mayEdit && add && (
            <Button
              startIcon={<Icon name="plus" />}
              data-walkthrough={props.addWalkthroughId}
              onClick={() => setEdited("new")}
            >
              {add}
            </Button>
          )}
        </>
      }
    >
      {props.above}
      <LoadState
        of={props.unread ? { ...props.unread, data: undefined } : list}
        empty={<EmptyState iconName={empty.iconName} title={empty.title} description={mayEdit && empty.hint} />}
      >
        {() => (
          <>
            {views.length > 0 && (
              <TabsGroup
                aria-label={title}
                data-walkthrough={props.viewsWalkthroughId}
                tabs={foundTabs(typed, views, (each) => foundIn(each).length)}
                selectedValue={view!}
                onChange={(next) => {
                  // Nothing is done to rows that are out of sight.
                  props.selection?.onChange(new Set());
                  setView(next);
                }}
              />
            )}
            {aboveView}
            {(searched || filters.length > 0) && (
              <FilterBar {...address.filterBar} search={searched && address.filterBar.search}>
                {filters.map(({ name, label, any, options, walkthroughId }) => (
                  <Select
                    key={name}
                    data-walkthrough={walkthroughId}
                    ariaLabel={label}
                    placeholder={any}
                    isClearable
                    options={options}
                    value={options.find(({ value }) => value === address.filters[name]) ?? null}
                    onChange={(option) => address.setFilters({ [name]: option?.value ?? "" })}
                  />
                ))}
              </FilterBar>
            )}
            <DataTable
              aria-label={title}
              data-walkthrough={props["data-walkthrough"]}
              data={shown}
              getRowId={({ id }) => id}
              columns={props.columns}
              initialSort={props.initialSort}
              selection={props.selection}
              getExpandedContent={props.getExpandedContent}
              emptyViewProps={{ emptyDataTitle: noRows }}
              onRowClick={press}
              rowMenu={mayEdit && (form || removal || stepsOf) ? menuOf : undefined}
            />
          </>
        )}
      </LoadState>
      {open && drawer?.(open, actionsOn(open, opened.close))}
      {edited && form?.(inForm, actionsOn(inForm, closeForm))}
      {notes && (
        <Drawer open title={notes.name} onClose={() => setNoted(undefined)}>
          <NotesAbout subject={notes.subject} />
        </Drawer>
      )}
      {removalDialog}
      {imports.dialog}
      {props.children}
    </DashboardSectionShell>
  );
}
