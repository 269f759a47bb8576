/*
 * Draws the management screen for lost property as four tabs: found things, lost reports,
 * suggested matches and settings. A click on a table row hands over just an id; the drawer's row
 * is then looked up in the loaded collection, so list and drawer draw on the same data. Forms open
 * from a button, from a drawer's edit action or from an address that an incident leads to, and
 * `form` settles which of these counts. Saving goes through `useLostPropertyActions`, and
 * `canManage` decides whether the ways to log, edit, select or settle a match are offered.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useLocation, useSearchParams } from "react-router";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { notifySuccess } from "@/kernel/store/notices";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { noted } from "@/kit/values/sentences";
import { plainCode } from "@/kit/values/typed-search";
import { lostPropertyWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLostPropertyLabels } from "./useLostPropertyLabels";
import { DisposeFoundDialog } from "./found-dialogs";
import {
  FOUND_LOOKS,
  foundItems,
  isReadyToGo,
  lostReports,
  matchesQuery,
  settingsQuery,
  useLostPropertyActions,
  type FoundItem,
  type LostReport,
} from "./lost-property";
import { FoundItemDrawer, LostReportDrawer } from "./LostPropertyDrawers";
import { FoundItemForm, LostReportForm, type FromIncident } from "./LostPropertyForms";
import { LostPropertyMatchCard } from "./LostPropertyMatchCard";
import { LostPropertySettingsPanel } from "./LostPropertySettingsPanel";

/** An incident leads here with `?log=found&incident=12`, and brings what it says of the thing. */
function useIncidentOfOrigin() {
  // The address says which form to open and for which incident, while the text travels in the
  // navigation state, so a long description never shows in the address.
  const [address, setAddress] = useSearchParams();
  const { state } = useLocation();
  const log = address.get("log");
  const incidentId = address.get("incident");
  // The state is null when the page is opened directly, and a plain link may carry neither text.
  // Both then become empty strings, so the form still opens, linked to the incident but without
  // words filled in.
  const { description = "", where = "" } = (state ?? {}) as Partial<FromIncident>;
  // Any other `log` than the two known ones counts as none, so a mistyped address opens no form.
  // `?log=found&incident=12` without state gives `log: "found"` and `from: { incidentId: "12",
  // description: "", where: "" }`. The id stays a string here.
  return {
    log: log === "found" || log === "lost" ? log : undefined,
    from: incidentId ? { incidentId, description, where } : undefined,
    // Takes the incident out of the address once its form is closed. Until then `log` keeps asking
    // for the form on each render.
    forget() {
      // Works on a copy, which keeps the other parameters, such as the `view` of the open tab, and
      // leaves the router's own object unchanged.
      const next = new URLSearchParams(address);
      next.delete("log");
      next.delete("incident");
      // Replaces the history entry instead of adding one: otherwise the Back button would lead to
      // the address with `log` in it, and the form would open again.
      setAddress(next, { replace: true });
    },
  };
}

/**
 * With an `item` or `report` the form edits that record, without one it logs a new one. The one
 * that is set has to belong to `log`, as the form for found things reads `item` and the one for
 * lost reports reads `report`.
 */
type Form = { log: "found" | "lost"; item?: FoundItem; report?: LostReport };

export function LostPropertySection() {
  const { t } = useLostPropertyLabels();
  const { eventId, canManage } = useWorkspace();
  // Both collections are read here and not in their tabs, because the drawers need them too: a
  // lost report's drawer looks for its found thing among `found.rows`, whichever tab is open.
  const found = useCollection(foundItems);
  const lost = useCollection(lostReports);
  const matches = useQuery(matchesQuery(eventId));
  const { uploadPhoto } = useLostPropertyActions(eventId);
  const openedFound = useOpenRecord("found");
  const openedLost = useOpenRecord("lost");
  const origin = useIncidentOfOrigin();
  // Holds what was asked for on this screen. It stays undefined while the address is what opens
  // the form.
  const [asked, setForm] = useState<Form>();
  // A form asked for by hand goes before the one in the address. Example: with `?log=lost` the
  // form for a lost report opens at once, but not for somebody who can't manage, for whom `form`
  // stays undefined.
  const form = asked ?? (canManage && origin.log ? { log: origin.log } : undefined);
  // Looked up anew from the rows on each render, so the drawers get a record as it is after an
  // edit or an upload, not as it was when clicked.
  const item = useOpenRow(found.rows, openedFound.id);
  const report = useOpenRow(lost.rows, openedLost.id);
  // Waits for the found things to load, so the walkthrough isn't enabled while that tab has
  // nothing to show yet.
  useWalkthrough(lostPropertyWalkthrough, { enabled: !!found.data });

  // Has to clear both sources. With the state alone cleared, `form` would fall back on
  // `origin.log`, and the form would open again in the same moment.
  function closeForm(): void {
    setForm(undefined);
    if (origin.log) origin.forget();
  }

  /** The thing is logged by now, whatever becomes of its photo: without it, its drawer offers another try. */
  async function addPhoto(logged: FoundItem, file: File): Promise<void> {
    // Catching the failure here also means that the promise never rejects, which lets the caller
    // leave it unawaited. The drawer that opens sends its photo through the same `uploadPhoto`,
    // for the same item, so another try logs nothing new.
    await uploadPhoto({ item: logged, file }).catch(() => openedFound.open(logged.id));
  }

  // Is `false` for those who can't manage, which leaves the header without its main button.
  const log = canManage && (
    <Button
      data-walkthrough={lostPropertyWalkthrough.anchors.log}
      startIcon={<Icon name="plus" />}
      onClick={() => setForm({ log: "found" })}
    >
      {t("lostProperty.form.foundTitle")}
    </Button>
  );
  // Undefined until the matches have loaded. Both that and a count of 0 leave the tab's label
  // bare; 3 matches add the 3 to it. `Matches` below asks with the same `matchesQuery(eventId)`,
  // so the number and the cards come from one cached answer.
  const count = matches.data?.length;
  const tabs = [
    {
      value: "found",
      label: t("views.found"),
      content: (
        <LoadState
          of={found}
          empty={
            <EmptyState
              iconName="orders"
              title={t("lostProperty.noneFound")}
              description={t("lostProperty.noneFoundBody")}
            />
          }
        >
          {(rows) => <FoundItems items={rows} mayEdit={canManage} onOpen={({ id }) => openedFound.open(id)} />}
        </LoadState>
      ),
    },
    {
      value: "lost",
      label: t("views.lost"),
      content: (
        <LoadState
          of={lost}
          empty={
            <EmptyState
              iconName="orders"
              title={t("lostProperty.noneLost")}
              description={t("lostProperty.noneLostBody")}
            />
          }
        >
          {(rows) => <LostReports reports={rows} onOpen={({ id }) => openedLost.open(id)} />}
        </LoadState>
      ),
    },
    {
      value: "matches",
      label: count ? noted(t("views.matches"), count) : t("views.matches"),
      content: <Matches mayManage={canManage} />,
    },
    { value: "settings", label: t("views.settings"), content: <LostPropertySettingsPanel /> },
  ];

  // Drawers and forms stand next to the tabs, not inside them, so a change of tab doesn't unmount
  // them. The two drawers have an id each, and a form doesn't clear either: a report's drawer can
  // open its found thing, and a drawer is still there when its edit form closes.
  return (
    <DashboardSectionShell
      title={t("lostProperty.title")}
      actions={log}
      secondaryActions={[
        canManage && { label: t("lostProperty.form.lostTitle"), onClick: () => setForm({ log: "lost" }) },
      ]}
      tabs={tabs}
      tabsParameter="view"
      walkthroughId={lostPropertyWalkthrough.anchors.header}
      tabsWalkthroughId={lostPropertyWalkthrough.anchors.views}
    >
      {item && (
        <FoundItemDrawer
          item={item}
          mayEdit={canManage}
          isSendingPhoto={uploadPhoto.isPending}
          onPhoto={(file) => uploadPhoto.start({ item, file })}
          onEdit={() => setForm({ log: "found", item })}
          onClose={openedFound.close}
        />
      )}
      {report && (
        <LostReportDrawer
          report={report}
          found={found.rows.find(({ id }) => id === report.foundItemId)}
          mayEdit={canManage}
          onOpenFound={({ id }) => openedFound.open(id)}
          onEdit={() => setForm({ log: "lost", report })}
          onClose={openedLost.close}
        />
      )}
      {form?.log === "found" && (
        <FoundItemForm
          item={form.item}
          from={origin.from}
          onLogged={(logged, photo) => {
            // Told before the photo is sent, since the thing has its reference by now and keeps it
            // even if the upload fails.
            notifySuccess(t("lostProperty.logged", { reference: logged.reference }));
            // Not awaited, so the form doesn't have to wait for the upload. `addPhoto` deals with
            // a failure itself.
            if (photo) void addPhoto(logged, photo);
          }}
          onClose={closeForm}
        />
      )}
      {form?.log === "lost" && (
        <LostReportForm
          report={form.report}
          from={origin.from}
          onTaken={({ reference }) => notifySuccess(t("lostProperty.taken", { reference }))}
          onClose={closeForm}
        />
      )}
    </DashboardSectionShell>
  );
}

interface FoundItemsProps {
  items: FoundItem[];
  /**
   * Decides whether rows can be selected at all, and with that whether several things can be
   * recorded as gone in one go.
   */
  mayEdit: boolean;
  onOpen: (item: FoundItem) => void;
}

/**
 * Lists found things and lets managers record several as gone. Selected ids lead to `chosen`,
 * `chosen` shows the bar with its button, and the button opens the dialog, which works on the same
 * `chosen`.
 */
function FoundItems({ items, mayEdit, onOpen }: FoundItemsProps) {
  const { t, categoryLabel } = useLostPropertyLabels();
  const { eventId } = useWorkspace();
  // Needed for `disposalDays` alone. The table doesn't wait for it: until it arrives, rows show
  // their ordinary status.
  const { data: settings } = useQuery(settingsQuery(eventId));
  const { disposeMany } = useLostPropertyActions(eventId);
  const column = useColumn<FoundItem>();
  // Keeps ids and not items, so a selection outlives a reload of the list, which brings new
  // objects.
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string>>(new Set());
  const [isDisposing, setDisposing] = useState(false);
  // Checks the status again, because a selected thing may be handed back by a colleague in the
  // meantime. Example: with 1 and 2 selected and 2 now returned, the bar counts one, and just 1 is
  // sent off, although both ids are still in `selectedIds`.
  const chosen = items.filter(({ id, status }) => selectedIds.has(id) && status === "held");
  return (
    <>
      <DataTable
        aria-label={t("views.found")}
        data={items}
        getRowId={({ id }) => id}
        isSearchable
        searchPlaceholder={t("lostProperty.search")}
        initialSort={{ key: "foundAt", direction: "desc" }}
        onRowClick={onOpen}
        selection={
          mayEdit
            ? {
                selectedIds,
                onChange: setSelectedIds,
                // The same condition as in `chosen`. If the two differed, a row could be ticked
                // and yet not be counted.
                isSelectable: ({ status }) => status === "held",
                labelOf: ({ reference }) => reference,
              }
            : undefined
        }
        columns={[
          {
            key: "description",
            title: t("list.name"),
            sortable: true,
            width: "minmax(220px, 3fr)",
            // What the search goes through, in place of the description alone. The reference is in
            // it twice, as written and as `plainCode` gives it, so that `F001` finds F-001 without
            // its hyphen.
            value: ({ reference, description }) => `${description} ${reference} ${plainCode(reference)}`,
            // A thing without a category passes null as its second note and shows its reference
            // alone.
            render: ({ description, reference, category }) => (
              <Described text={description} notes={[reference, category && categoryLabel(category)]} />
            ),
          },
          { key: "foundWhere", title: t("lostProperty.where"), sortable: true, width: "minmax(130px, 1.5fr)" },
          column.moment("foundAt", t("lostProperty.foundAt")),
          { key: "keptAt", title: t("lostProperty.keptAt"), sortable: true, width: "minmax(130px, 1.5fr)" },
          {
            key: "status",
            title: t("lostProperty.status"),
            sortable: true,
            isMobileSummary: true,
            width: "minmax(130px, 1fr)",
            // Being ready to go isn't a status of its own but is worked out from the status and
            // the time since it was found. With 30 days set, a held thing found 31 days ago gets
            // this badge, one found 29 days ago keeps its status badge, and a returned one keeps
            // it too, however old.
            render: (item) =>
              settings && isReadyToGo(item, settings.disposalDays) ? (
                <Badge variant="pending" text={t("lostProperty.readyToGo")} />
              ) : (
                <StatusBadge status={item.status} texts="eventKit:lostProperty.foundStatus" exceptions={FOUND_LOOKS} />
              ),
          },
        ]}
      />
      {chosen.length > 0 && (
        <SelectionFrame
          aria-label={t("outstanding.selected", { count: chosen.length })}
          count={t("outstanding.selected", { count: chosen.length })}
        >
          <Button variant="tertiary" onClick={() => setDisposing(true)}>
            {t("lostProperty.dispose.confirm")}
          </Button>
        </SelectionFrame>
      )}
      {isDisposing && (
        <DisposeFoundDialog
          items={chosen}
          onDispose={async (input) => {
            // Sends the ids of `chosen`, not of `selectedIds`, which may hold things that are no
            // longer held. A failure passes on to the dialog, and the line below is skipped, so
            // the selection is still there for another try.
            await disposeMany({ ids: chosen.map(({ id }) => id), input });
            // A new set, since React compares by identity and wouldn't notice one that was emptied
            // in place.
            setSelectedIds(new Set());
          }}
          onClose={() => setDisposing(false)}
        />
      )}
    </>
  );
}

/**
 * Lists what people have reported lost. Nothing can be selected here: a report is changed from its
 * drawer.
 */
function LostReports({ reports, onOpen }: { reports: LostReport[]; onOpen: (report: LostReport) => void }) {
  const { t, categoryLabel } = useLostPropertyLabels();
  const column = useColumn<LostReport>();
  return (
    <DataTable
      aria-label={t("views.lost")}
      data={reports}
      getRowId={({ id }) => id}
      isSearchable
      searchPlaceholder={t("lostProperty.search")}
      initialSort={{ key: "createdAt", direction: "desc" }}
      onRowClick={onOpen}
      columns={[
        {
          key: "description",
          title: t("list.name"),
          sortable: true,
          width: "minmax(220px, 3fr)",
          // Built as for found things, so `L001` finds L-001.
          value: ({ reference, description }) => `${description} ${reference} ${plainCode(reference)}`,
          render: ({ description, reference, category }) => (
            <Described text={description} notes={[reference, category && categoryLabel(category)]} />
          ),
        },
        { key: "lostWhere", title: t("lostProperty.where"), sortable: true, width: "minmax(130px, 1.5fr)" },
        {
          key: "contactName",
          title: t("lostProperty.form.contactName"),
          sortable: true,
          width: "minmax(130px, 1.5fr)",
        },
        column.moment("createdAt", t("lostProperty.reportedAt")),
        {
          key: "status",
          title: t("lostProperty.status"),
          sortable: true,
          isMobileSummary: true,
          render: ({ status }) => <StatusBadge status={status} texts="eventKit:lostProperty.lostStatus" />,
        },
      ]}
    />
  );
}

/**
 * The first cell of both tables: the description, with the reference and the category as notes.
 * Null is allowed among the notes because a category can be missing.
 */
const Described = ({ text, notes }: { text: string; notes: (string | null)[] }) => (
  <NotedCell notes={notes}>
    <span className="tw:font-medium tw:text-ink">{text}</span>
  </NotedCell>
);

/**
 * Shows suggested pairs, each to be confirmed or dismissed. A card is keyed by both ids, such as
 * `1/1`, since one found thing may be paired with several reports and one id wouldn't tell those
 * cards apart.
 */
function Matches({ mayManage }: { mayManage: boolean }) {
  const { t } = useLostPropertyLabels();
  const { eventId } = useWorkspace();
  // Each action keeps the input it is busy with in `pendingInput`. A card compares that with its
  // own `match` by identity, so the same object has to go into `start`; a copy would leave the
  // card looking idle while it is saved.
  const { confirmMatch, dismissMatch } = useLostPropertyActions(eventId);
  const matches = useQuery(matchesQuery(eventId));
  const empty = <EmptyState iconName="sparkle" title={t("matches.emptyTitle")} description={t("matches.emptyBody")} />;
  return (
    <LoadState of={matches} empty={empty}>
      {(rows) =>
        rows.map((match) => (
          <LostPropertyMatchCard
            key={`${match.found.id}/${match.report.id}`}
            match={match}
            mayManage={mayManage}
            isSaving={[confirmMatch.pendingInput, dismissMatch.pendingInput].includes(match)}
            onConfirm={() => confirmMatch.start(match)}
            onDismiss={() => dismissMatch.start(match)}
          />
        ))
      }
    </LoadState>
  );
}
