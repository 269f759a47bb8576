/*
 * Lets a workspace member pick a day, a kind of sheet and whose sheet it is, then shows that sheet
 * beside the links already made. The picks are kept in the list address, and each step narrows the
 * next: the day loads the options, the kind picks one of their lists, and the choice from that
 * list makes the scope for the sheet query. Sharing uses the same scope, while sending to the
 * leads uses the day alone. Printing draws the loaded sheet a second time inside the print dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { daySheetsWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { lifetimeThrough } from "@/workspace/link-lifetimes";
import { PrintedLine } from "@/workspace/PrintedLine";
import { ShareLinkDialog } from "@/workspace/ShareLinkDialog";
import { daySheetQuery, SHEET_KINDS, type SheetScope } from "../../day-sheet";
import { DaySheetView } from "../../DaySheetView";
import { useShowDayLabels } from "../useShowDayLabels";
import { daySheetOptionsQuery, useDaySheetLinks } from "./day-sheet-links";
import { DaySelect } from "../DaySelect";
import { SendToLeadsDialog } from "./SendToLeadsDialog";
import { SheetLinksPanel } from "./SheetLinksPanel";
import { startDay, useShowDays } from "../show-days";

/** The day of one team, act or stage, to look at, print, share and send. */
export function DaySheetsSection() {
  const { t, departmentName } = useShowDayLabels();
  const { eventId, canManage, sectionName } = useWorkspace();
  const { days, today, isLoading } = useShowDays();
  // These filters are the single source for what is picked, and the tests open the page with them
  // as day, kind and who in the address. A filter left at its default is filled in below, so an
  // address without any still leads to a sheet.
  const address = useListAddress({ filters: { day: "", kind: "department", who: "" } }).controls;
  // This day stands in while the address names none. It depends on the loaded show days, so it can
  // change once they arrive.
  const start = startDay(days, today, "show");
  const day = address.filters.day || start;
  // The address can hold any text, so the kind is looked up in SHEET_KINDS and falls back to
  // "department". The lookup of the list by kind further down relies on this.
  const kind = SHEET_KINDS.find((each) => each === address.filters.kind) ?? "department";
  // Held back until the show days are there, as the start day is worked out from them. Asking
  // earlier could load the options of a day that is about to be replaced.
  const options = useQuery({ ...daySheetOptionsQuery(eventId, day), enabled: !isLoading });
  // The links are fetched per event, not per day, so the panel also lists those of other days.
  const links = useDaySheetLinks(eventId);
  // One value covers the three dialogs, so opening one closes another and two can't be open
  // together.
  const [open, setOpen] = useState<"share" | "print" | "send">();
  const close = () => setOpen(undefined);

  // Empty lists stand in until the options arrive, so the choices can be worked out on every
  // render.
  const { departments = [], performers = [], stages = [] } = options.data ?? {};
  // All three lists are built and the one for the kind is taken. Departments are mapped first
  // because their shown name comes from departmentName, while acts and stages use their own.
  const named = {
    department: departments.map((each) => ({ id: each.id, name: departmentName(each) })),
    performer: performers,
    stage: stages,
  }[kind];
  const choices = named.map(({ id, name }) => ({ value: id, label: name }));
  // Falls back to the first choice when the one in the address isn't on offer, for instance an act
  // that doesn't play on a newly picked day. Changing the day leaves who as it is, but changing
  // the kind clears it, since an id of one kind could match somebody else in another. With no
  // choices at all this is undefined.
  const chosen = choices.find(({ value }) => value === address.filters.who) ?? choices[0];
  // The id is empty just when there is no choice, and then the sheet query below is disabled.
  const scope: SheetScope = { kind, id: chosen?.value ?? "", day };
  const sheet = useQuery({ ...daySheetQuery(eventId, scope, chosen?.label), enabled: !!chosen });
  // The walkthrough waits for a loaded sheet, as the share button it points to is disabled until
  // then.
  useWalkthrough(daySheetsWalkthrough, { enabled: sheet.isSuccess });
  const { anchors } = daySheetsWalkthrough;

  return (
    <DashboardSectionShell
      title={sectionName("day_sheets")}
      subtitle={t("daySheets.subtitle")}
      secondaryActions={[
        canManage && {
          label: t("daySheets.sendToLeads"),
          startIcon: "send",
          walkthroughId: anchors.send,
          // Unlike sharing and printing, this doesn't wait for a sheet: the dialog needs just the
          // day and finds the departments itself.
          onClick: () => setOpen("send"),
        },
        {
          label: t("actions.print"),
          startIcon: "printer",
          disabled: !sheet.data,
          // The dialog also checks for sheet data when it is drawn, so it goes away if a change of
          // scope leaves none.
          onClick: () => setOpen("print"),
        },
      ]}
      actions={
        canManage && (
          <Button
            data-walkthrough={anchors.share}
            startIcon={<Icon name="link" />}
            disabled={!sheet.data}
            onClick={() => setOpen("share")}
          >
            {t("daySheets.share")}
          </Button>
        )
      }
    >
      <div data-walkthrough={anchors.picker} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <DaySelect
          className="tw:w-full tw:sm:w-52"
          days={days}
          value={day}
          start={start}
          onChange={(next) => address.setFilters({ day: next })}
        />
        <SegmentedSwitch
          ariaLabel={t("daySheets.whose")}
          className="tw:max-sm:w-full"
          options={SHEET_KINDS.map((value) => ({ value, label: t(`daySheets.kinds.${value}`) }))}
          value={kind}
          onChange={(next) => address.setFilters({ kind: next, who: "" })}
        />
        <Select
          isSearchable
          className="tw:w-full tw:sm:w-64"
          ariaLabel={t(`daySheets.kinds.${kind}`)}
          options={choices}
          value={chosen ?? null}
          onChange={(option) => option && address.setFilters({ who: option.value })}
        />
      </div>
      <div className="tw:@container">
        <div className="tw:grid tw:items-start tw:gap-4 tw:@min-[700px]:grid-cols-[minmax(0,1fr)_320px]">
          <LoadState
            of={options}
            isEmpty={() => !choices.length}
            empty={<EmptyState iconName="details" title={t(`daySheets.none.${kind}`)} />}
          >
            {() => (
              <SurfaceCard className="tw:bg-canvas">
                <LoadState of={sheet}>{(data) => <DaySheetView sheet={data} eventId={eventId} />}</LoadState>
              </SurfaceCard>
            )}
          </LoadState>
          <SheetLinksPanel
            links={links.links}
            options={options.data}
            isRevoking={links.revoke.isPending}
            onRevoke={canManage ? links.revoke.start : undefined}
          />
        </div>
      </div>

      {open === "share" && (
        <ShareLinkDialog
          kind="day-sheet"
          title={t("share.title")}
          intro={t("share.intro")}
          submitLabel={t("share.create")}
          days={lifetimeThrough(day, today)}
          contacts={{ label: t("share.includeContacts"), hint: t("share.includeContactsHint") }}
          onShare={({ expiresInDays, includeContacts }) =>
            links.share({ ...scope, days: expiresInDays, includeContacts })
          }
          onClose={close}
        />
      )}
      {open === "send" && (
        <SendToLeadsDialog
          day={day}
          onSend={(departmentIds) => links.sendToLeads({ day, departmentIds })}
          onClose={close}
        />
      )}
      {open === "print" && sheet.data && (
        <PrintDialog
          isStyled
          title={sectionName("day_sheets")}
          page={
            <main className="tw:p-[12mm]">
              <p className="tw:mb-4">
                <PrintedLine />
              </p>
              <DaySheetView sheet={sheet.data} eventId={eventId} />
            </main>
          }
          onClose={close}
        />
      )}
    </DashboardSectionShell>
  );
}
