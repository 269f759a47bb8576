/*
 * Draws the documents page: a drop area around tabs, filters, the table and, for a chosen artist,
 * the details read from their papers. Rows pass first through the filters and the search, then
 * through the current or archived tab, and the table gets what is left. Files picked with the
 * button or dropped on the page wait in local state until the add dialog deals with them. One
 * instance of the document actions serves table, tabs and drawer, so feedback on a row also
 * decides where that row is listed.
 */
import { useState, type DragEvent } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { foundTabs } from "@/kit/tabs/found-tabs";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { searchFor } from "@/kit/values/typed-search";
import { bookingIdOf } from "@/workspace/subject";
import { useCollection } from "@/workspace/useCollection";
import { useFieldValues } from "@/workspace/useFieldValues";
import { useWorkspace } from "@/workspace/useWorkspace";
import { artists as artistList } from "../artists";
import { DOCUMENT_KINDS } from "../document-kinds";
import type { ManagedDocument } from "../documents";
import { FieldConflictsModal } from "../FieldConflictsModal";
import { FilesButton } from "../FilesButton";
import { ImportedDetails } from "./ImportedDetails";
import { useDocuments } from "../useDocuments";
import { useDocumentUploads } from "../useDocumentUploads";
import { AddDocumentsDialog } from "./AddDocumentsDialog";
import { DocumentDrawer } from "./DocumentDrawer";
import { DocumentsTable } from "./DocumentsTable";
import { useDocumentActions } from "./useDocumentActions";
import { useDocumentWords } from "./useDocumentWords";
import { useSuggestedTasks } from "./useSuggestedTasks";

/** The event's files, as Orin has read them. */
export function DocumentsView() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { inSentence } = useFormat();
  const { participant, permissions } = useWorkspace();
  const { kindLabel, moduleOptions } = useDocumentWords();
  const documents = useDocuments();
  const artists = useCollection(artistList).rows;
  const { addDocuments, dialogs } = useDocumentUploads();
  const actions = useDocumentActions();
  const { fieldConflicts } = useFieldValues();
  // An empty string means that a filter is off, which is why documents without a module need a
  // value of their own, "none", further down.
  const { filters, setFilters, filterBar, isNarrowed } = useListAddress({
    filters: { module: "", kind: "", artist: "" },
  }).controls;
  const states = (["current", "archived"] as const).map((value) => ({ value, label: t(`states.${value}`) }));
  // The tab has its own address parameter, "state", apart from the filters.
  const [state, setState] = useAddressTab(states, undefined, "state");
  const opened = useOpenRecord("document");
  // Undefined keeps the add dialog closed; a list of files opens it.
  const [chosen, setChosen] = useState<File[]>();
  const [isDraggedOver, setDraggedOver] = useState(false);
  const [isReviewing, setReviewing] = useState(false);
  // Gets all rows, whatever the filters and the tab leave on show.
  useSuggestedTasks(documents.rows);
  const mayAdd = permissions.canUploadDocuments;
  // Looked up among all documents and not the filtered ones, so the drawer stays open when a
  // filter or an archiving takes its row out of the table. An id that is not found draws no
  // drawer.
  const open = documents.find(opened.id);
  const artist = artists.find(({ id }) => id === filters.artist);
  // An empty list is ignored, so the dialog does not open with nothing to add.
  const take = (files: File[]) => files.length && setChosen(files);
  // Makes the handlers for the drop area: true for dragging over it, false for leaving and
  // dropping. Cancelling the default on dragover is also what makes the browser allow a drop here
  // at all.
  const drag = (isOver: boolean) => (event: DragEvent) => {
    // Dragged text or links carry no "Files" type and keep the browser's own behaviour.
    if (!mayAdd || !event.dataTransfer.types.includes("Files")) return;
    // Otherwise the browser would leave the page to show the file.
    event.preventDefault();
    // Moving onto a child element also fires dragleave on this area, which turns the highlight off
    // for a moment; the next dragover turns it on again.
    setDraggedOver(isOver);
    // The files are copied into an array during the event, because the browser empties the drag
    // data once the handler has returned.
    if (event.type === "drop") take([...event.dataTransfer.files]);
  };

  const typed = filterBar.search.value;
  const isFound = searchFor(typed);
  const isMatch = ({ name, module, subject, analysis }: ManagedDocument) =>
    (!filters.module || (module ?? "none") === filters.module) &&
    (!filters.kind || (analysis.documentType ?? "other") === filters.kind) &&
    (!filters.artist || bookingIdOf(subject) === filters.artist) &&
    isFound(name, analysis.summary);
  // A row with feedback belongs to both tabs for as long as the feedback lasts. Just archived, it
  // fails the first test under "current" (true === false) but stays through the second, and it is
  // counted under "archived" as well.
  const isIn = (place: string | undefined, { id, archived }: ManagedDocument) =>
    // One that has just been archived says so before it goes.
    !!archived === (place === "archived") || !!actions.feedback[id];

  // Keys here, in the placeholders and in the filters have to be the same, since one loop below
  // reads all three by name. The module option with the value "" becomes "none", as "" would
  // switch the filter off.
  const selects = {
    artist: artists.map(({ id, name }) => ({ value: id, label: name })),
    module: moduleOptions.map(({ value, label }) => ({ value: value || "none", label })),
    kind: DOCUMENT_KINDS.map((value) => ({ value: value as string, label: kindLabel(value) })),
  };
  const placeholders = {
    artist: t("allArtists", { participants: inSentence(participant.plural) }),
    module: t("allModules"),
    kind: t("allKinds"),
  };
  const addButton = mayAdd && <FilesButton onFiles={take}>{t("add")}</FilesButton>;

  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")} actions={addButton}>
      <div
        role="presentation"
        onDragOver={drag(true)}
        onDragLeave={drag(false)}
        onDrop={drag(false)}
        className={cn(
          "tw:flex tw:min-h-64 tw:flex-col tw:gap-4 tw:rounded-card",
          isDraggedOver && "tw:bg-accent-soft tw:outline-2 tw:outline-offset-4 tw:outline-accent tw:outline-dashed",
        )}
      >
        {dialogs}
        {fieldConflicts.length > 0 && permissions.canViewExtractedData && (
          <Callout iconName="warning">
            {t("conflicts", { count: fieldConflicts.length })}
            <Button size="xs" variant="tertiary" onClick={() => setReviewing(true)}>
              {t("review")}
            </Button>
          </Callout>
        )}
        <LoadState
          of={documents}
          empty={<EmptyState iconName="notes" title={t("none")} description={mayAdd && t("noneHint")} />}
        >
          {(rows) => {
            // Not yet split by tab, because the counts on both tabs come from this list. The table
            // applies the same isIn test to it, so count and rows agree.
            const found = rows.filter(isMatch);
            return (
              <>
                <TabsGroup
                  aria-label={t("title")}
                  tabs={foundTabs(typed, states, ({ value }) => found.filter((row) => isIn(value, row)).length)}
                  selectedValue={state}
                  onChange={setState}
                />
                <FilterBar {...filterBar}>
                  {(["artist", "module", "kind"] as const).map((name) => (
                    <Select
                      key={name}
                      isClearable
                      isSearchable={name === "artist"}
                      ariaLabel={t(`filters.${name}`)}
                      placeholder={placeholders[name]}
                      options={selects[name]}
                      value={selects[name].find(({ value }) => value === filters[name]) ?? null}
                      onChange={(option) => setFilters({ [name]: option?.value ?? "" })}
                    />
                  ))}
                </FilterBar>
                <DocumentsTable
                  documents={found.filter((row) => isIn(state, row))}
                  actions={actions}
                  noneTitle={t(isNarrowed ? "noMatches" : state === "archived" ? "noneArchived" : "noneCurrent")}
                  onView={({ id }) => opened.open(id)}
                />
                {artist && permissions.canViewExtractedData && <ImportedDetails key={artist.id} artist={artist} />}
              </>
            );
          }}
        </LoadState>
      </div>
      {open && <DocumentDrawer document={open} actions={actions} onClose={opened.close} />}
      {chosen && (
        <AddDocumentsDialog
          files={chosen}
          artists={artists}
          onAdd={addDocuments}
          onClose={() => setChosen(undefined)}
        />
      )}
      {isReviewing && <FieldConflictsModal conflicts={fieldConflicts} onClose={() => setReviewing(false)} />}
      {actions.dialog}
    </DashboardSectionShell>
  );
}
