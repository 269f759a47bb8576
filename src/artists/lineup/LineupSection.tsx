/*
 * Lists the entries of the line-up with the controls to publish, withdraw, show, hide, announce
 * and edit them. `LineupSection` loads the overview and the pending review side by side and passes
 * both to `LineupList`, which needs the review to know whether hiding an act touches what is
 * public. Edits to entries are saved at once, yet reach the public through a publish or the hide
 * dialog. Dialogs are driven by state that holds keys and flags, while the entries themselves come
 * from the query.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useStaying } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useFirstRows } from "@/kit/table/useFirstRows";
import { searchFor } from "@/kit/values/typed-search";
import { useEventLineupShare } from "@/websites/event-lineup";
import { useRowSelection } from "@/workspace/useRowSelection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { isToCome } from "../event-clock";
import { isLive, lineupQuery, pendingQuery, type LineupEntry, type LineupOverview, type LineupReview } from "./lineup";
import { LineupAnnounceDialog } from "./LineupAnnounceDialog";
import { LineupEntryEditor, LineupEntryView } from "./LineupEntryEditor";
import { LineupEntryRow } from "./LineupEntryRow";
import { LineupHideDialog } from "./LineupHideDialog";
import { LineupPublishDialog } from "./LineupPublishDialog";
import { LineupSharePanel } from "./LineupSharePanel";
import { PendingChanges } from "./PendingChanges";
import { useLineupMutations } from "./useLineupMutations";

/**
 * The keys serve three times: as the value kept in `filters.show`, as the options of the select,
 * in this order, and as the last part of the translation key `list.filters.*`. A new filter
 * therefore needs a translation too.
 */
const FILTERS: Record<string, (entry: LineupEntry) => boolean> = {
  shown: ({ isPublic }) => isPublic,
  hidden: ({ isPublic }) => !isPublic,
  // Depends on the clock, so an entry drops out of this filter once its moment has passed, without
  // any edit.
  announced: ({ announceAt }) => isToCome(announceAt),
  noBio: ({ bio }) => !bio,
};

/** What the public sees of the programme. Nothing reaches it before it is published. */
export function LineupSection() {
  const { t } = useTranslation("eventLineup");
  const { eventId, canManage, sectionName } = useWorkspace();
  const overview = useQuery(lineupQuery(eventId));
  // Undefined until the review has loaded. The callout below then stays away, and `toggle` treats
  // hiding an act as a change to what is public.
  const pending = useQuery(pendingQuery(eventId)).data;
  const share = useEventLineupShare(eventId).data;
  const { withdraw } = useLineupMutations(eventId);
  const [isPublishing, setPublishing] = useState(false);
  // False while the overview loads, so neither the withdraw action nor the pending callout appears
  // before the state is known.
  const live = !!overview.data && isLive(overview.data);
  return (
    <DashboardSectionShell
      title={sectionName("lineup")}
      subtitle={overview.data && <LineupStatusLine overview={overview.data} />}
      secondaryActions={[
        canManage &&
          live && {
            label: t("actions.withdraw"),
            variant: "danger",
            isLoading: withdraw.isPending,
            // Opens the confirmation and withdraws nothing yet. That confirmation is
            // `withdraw.dialog`, which has to stay rendered at the end of the shell for this
            // button to have an effect.
            onClick: () => withdraw.start(),
          },
      ]}
      actions={
        canManage && (
          <Button disabled={!overview.data} onClick={() => setPublishing(true)}>
            {t("actions.publish")}
          </Button>
        )
      }
    >
      {live && pending?.changes.hasChanges && <PendingChanges review={pending} />}
      <LoadState
        of={overview}
        isEmpty={({ entries }) => !entries.length}
        empty={<EmptyState iconName="guest-tickets" title={t("list.empty")} description={t("list.emptyHint")} />}
      >
        {({ entries }) => <LineupList entries={entries} isLive={live} pending={pending} />}
      </LoadState>
      {share && <LineupSharePanel eventId={eventId} share={share} />}
      {isPublishing && <LineupPublishDialog eventId={eventId} onClose={() => setPublishing(false)} />}
      {withdraw.dialog}
    </DashboardSectionShell>
  );
}

function LineupStatusLine({ overview: { lastPublication: last } }: { overview: LineupOverview }) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  if (!last) return t("status.never");
  // The action is checked before the source, so a withdrawal reads as `withdrawn` whoever made it.
  // The source matters for a line-up that is live.
  const key = last.action === "withdrawn" ? "withdrawn" : last.source === "orin" ? "liveOrin" : "live";
  return t(`status.${key}`, {
    when: format.moment(last.publishedAt),
    who: last.publishedBy || t("status.someone"),
    acts: t("counts.acts", { count: last.performerCount }),
    sets: t("counts.sets", { count: last.setCount }),
  });
}

/**
 * Limits the rows that are rendered at first, not those that are searched, filtered or handed to
 * the selection. With 120 matches the list starts with 50, while the selection still receives all
 * 120.
 */
const PAGE_SIZE = 50;

interface LineupListProps {
  entries: LineupEntry[];
  isLive: boolean;
  pending: LineupReview | undefined;
}

function LineupList({ entries, isLive: live, pending }: LineupListProps) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  // The rows, the announce dialog and the editor share this one zone, so a moment is read and
  // entered by the same clock. An event without a zone uses UTC.
  const timezone = useOpenEvent().timezone || "UTC";
  const { eventId, canManage } = useWorkspace();
  const { updateEntry, bulkUpdate } = useLineupMutations(eventId);
  const { filterBar, filters, setFilters } = useListAddress({ filters: { show: "" } }).controls;
  // These two hold keys, not entries, so an open dialog gets the entry's current values after a
  // refetch instead of a copy from the moment of the click.
  const [editedKey, setEditedKey] = useState<string>();
  const [hiddenKey, setHiddenKey] = useState<string>();
  const [isAnnouncing, setAnnouncing] = useState(false);

  const isFound = searchFor(filterBar.search.value);
  // The selection works with an `id`, which the entries get here from their key. This is why
  // `selectedIds` can be asked for `entry.key` further down.
  const rows = entries.map((entry) => ({ ...entry, id: entry.key }));
  // An empty or unknown filter value finds no predicate and lets everything through, so a stale
  // value shows the whole list, not an empty one. The search by name then applies on top of the
  // filter.
  const shown = rows.filter((entry) => (FILTERS[filters.show] ?? (() => true))(entry) && isFound(entry.name));
  const first = useFirstRows(shown, PAGE_SIZE);
  const selection = useRowSelection({ rows, filtered: shown });
  const { selectedRows: chosen } = selection;
  const edited = useStaying(
    rows.find(({ key }) => key === editedKey),
    editedKey,
  );
  // Looked up again on every render, so the hide dialog goes away by itself when its entry is no
  // longer in the list.
  const hidden = rows.find(({ key }) => key === hiddenKey);
  const options = Object.keys(FILTERS).map((value) => ({ value, label: t(`list.filters.${value}`) }));

  // Showing an act is saved directly, since it stays unpublished until somebody publishes. Hiding
  // asks first if the line-up is live and the act is already on it. An act whose pending change is
  // `shown` isn't public yet, so switching it off again needs no question, and the same goes for a
  // line-up that isn't live.
  function toggle(entry: LineupEntry, isPublic: boolean) {
    const isNew = pending?.changes.entries.some(({ key, change }) => key === entry.key && change === "shown");
    // Only what the public can see, or will, needs the question.
    if (!isPublic && live && !isNew) setHiddenKey(entry.key);
    else updateEntry.start({ entry, input: { isPublic } });
  }

  async function changeAll(input: Parameters<typeof bulkUpdate>[0]["input"]) {
    // Turns a rejected update into false, so nothing is thrown into the click handler. After a
    // failure the function stops here, which keeps the selection and the announce dialog with its
    // input open for another try.
    const isDone = await bulkUpdate({ entries: chosen, input }).then(Boolean, () => false);
    if (!isDone) return;
    // Cleared after success alone. The dialog takes its count from the selection, so both are
    // reset together.
    selection.clearSelection();
    setAnnouncing(false);
  }

  // The hide dialog and the editor are keyed by entry, so opening another entry starts with fresh
  // state and not with the input of the last one. Who may not manage the line-up gets the
  // read-only view in place of the editor.
  return (
    <>
      <FilterBar {...filterBar}>
        <Select
          ariaLabel={t("list.filter")}
          placeholder={t("list.all")}
          isClearable
          options={options}
          value={options.find(({ value }) => value === filters.show) ?? null}
          onChange={(option) => setFilters({ show: option?.value ?? "" })}
        />
      </FilterBar>
      <SurfaceCard className="tw:p-0 tw:md:p-0">
        {canManage && shown.length > 0 && (
          <div className="tw:border-b tw:border-line tw:px-4 tw:py-2.5">
            <TwCheckbox
              checked={selection.allSelectableSelected}
              label={t("list.selectAll")}
              onChange={selection.toggleSelectAll}
            />
          </div>
        )}
        {shown.length ? (
          <ul aria-label={t("list.label")}>
            {first.rows.map((entry) => (
              <LineupEntryRow
                key={entry.key}
                entry={entry}
                locale={format.locale}
                timezone={timezone}
                canManage={canManage}
                isSelected={selection.selectedIds.has(entry.key)}
                onSelect={() => selection.toggleSelected(entry.key)}
                onToggle={(isPublic) => toggle(entry, isPublic)}
                onEdit={() => setEditedKey(entry.key)}
              />
            ))}
          </ul>
        ) : (
          <EmptyState title={t("list.noMatches")} />
        )}
      </SurfaceCard>
      <ShowMoreButton of={first} />
      {chosen.length > 0 && (
        <SelectionFrame
          aria-label={t("list.label")}
          count={t("bulk.count", { count: chosen.length })}
          clearLabel={t("bulk.clear")}
          onClear={selection.clearSelection}
        >
          <Button size="sm" variant="tertiary" data-confirms onClick={() => void changeAll({ isPublic: false })}>
            {t("bulk.hide")}
          </Button>
          <Button size="sm" variant="tertiary" data-confirms onClick={() => void changeAll({ isPublic: true })}>
            {t("bulk.show")}
          </Button>
          <Button size="sm" variant="tertiary" onClick={() => setAnnouncing(true)}>
            {t("bulk.announce")}
          </Button>
        </SelectionFrame>
      )}
      {isAnnouncing && (
        <LineupAnnounceDialog
          count={chosen.length}
          timezone={timezone}
          isSaving={bulkUpdate.isPending}
          onClose={() => setAnnouncing(false)}
          onSave={(announceAt) => void changeAll({ announceAt })}
        />
      )}
      {hidden && (
        <LineupHideDialog key={hidden.key} eventId={eventId} entry={hidden} onClose={() => setHiddenKey(undefined)} />
      )}
      {edited &&
        (canManage ? (
          <LineupEntryEditor
            key={edited.key}
            eventId={eventId}
            entry={edited}
            timezone={timezone}
            onClose={() => setEditedKey(undefined)}
          />
        ) : (
          <LineupEntryView entry={edited} timezone={timezone} onClose={() => setEditedKey(undefined)} />
        ))}
    </>
  );
}
