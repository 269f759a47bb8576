/*
 * Shows who holds a membership of an event and what they have used of it, and opens the dialog in
 * which a visit is recorded or updated. A paged query feeds the filter bar, the table and the
 * expanded rows. The table's button and the visits in an expanded row both go through `open`,
 * which sets the dialog's subject and refetches the members. While the dialog is open it is given
 * the member as currently loaded, so a finished refetch reaches it. The export runs beside this
 * with its own state, shared by its button and its banner.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { taskDownloadAction } from "@/kernel/downloads/export-task";
import { ExportBanner, ExportButton } from "@/kernel/downloads/ExportBanner";
import { useQueuedExport } from "@/kernel/downloads/useQueuedExport";
import { useFormat } from "@/kernel/format/useFormat";
import { currentOf } from "@/kernel/lists/current-of";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { fullNameOf } from "../recipients/recipients";
import { leftFor, standingVisits } from "./membership-rules";
import { selectVisitAdded } from "./membership-selectors";
import { membersQuery, startUsageExport, type Member, type Visit } from "./memberships";
import { VisitDialog } from "./VisitDialog";

/**
 * The event's id is part of the key, which keeps the exports of two events apart.
 */
const useMembershipUsageExport = (eventId: string) =>
  useQueuedExport({
    key: ["membership-usage-export", eventId],
    start: (locale) => startUsageExport(eventId, locale),
    // Tells whether an export task belongs to this event. With "104" in its summary a task is
    // refused on the page of event 101; a summary from which no event id can be read falls back to
    // the page's own id and so matches.
    matches: (task) => (readText(readRecord(taskDownloadAction(task)?.summary).event_id) ?? eventId) === eventId,
  });

export function MembershipUsage({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const members = usePagedList(membersQuery(eventId));
  const file = useMembershipUsageExport(eventId);
  // Holds the member and visit as they were when clicked. The dialog's `member` prop comes after
  // the spread and replaces the clicked member with the current one; the visit stays as clicked,
  // and VisitDialog fetches it anew before it saves a change.
  const [opened, setOpened] = useState<{ member: Member; visit?: Visit }>();
  /** What is left to hand out is read anew: colleagues at the same desk hand out too. */
  function open(next: typeof opened) {
    // The dialog opens at once with the rows at hand, and the refetch is not awaited. What is left
    // may therefore change a moment after opening.
    setOpened(next);
    void members.refetch();
  }
  const columns: DataTableColumn<Member>[] = [
    {
      key: "member",
      title: t("common:personName"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      render: (member) => <PersonCell variant="condensed" name={fullNameOf(member)} email={member.email} />,
    },
    { key: "membershipName", title: t("membership.membership"), width: "minmax(160px, 2fr)" },
    { key: "expiresAt", title: t("giftCard.expires"), render: ({ expiresAt }) => format.day(expiresAt) },
    {
      key: "lastVisit",
      title: t("membership.lastVisit"),
      // Taken from the standing visits by their time of creation, so updating an older visit
      // doesn't move this date. A member without such visits passes undefined to the format.
      render: (member) => format.day(selectVisitAdded(member)?.createdAt),
    },
    {
      key: "visits",
      title: t("membership.visits"),
      align: "right",
      // Counts the same standing visits that the expanded row lists, so a visit that was emptied
      // by an update drops out of both.
      render: (member) => format.number(standingVisits(member.visits).length),
    },
  ];

  return (
    <>
      {!members.isEmpty && (
        <div className="tw:flex tw:items-start tw:gap-2">
          <div className="tw:min-w-0 tw:grow">
            <FilterBar {...members.filterBar} />
          </div>
          <ExportButton of={file} fitContent aria-label={t("membership.export.buttonLabel")}>
            {t("membership.export.button")}
          </ExportButton>
        </div>
      )}
      <ExportBanner of={file} texts="events:membership.export" />
      <LoadState
        of={members}
        isEmpty={() => members.isEmpty}
        empty={
          <EmptyState iconName="star" title={t("membership.noMembers")} description={t("membership.noMembersHint")} />
        }
      >
        {() => (
          <DataTable
            {...members.table}
            aria-label={t("membership.usageTitle")}
            columns={columns}
            getRowActions={(member) => [
              { type: "button", content: t("membership.recordVisit"), onClick: () => open({ member }) },
            ]}
            actionsWidth="150px"
            getExpandedContent={(member) => <Visits member={member} onUpdate={(visit) => open({ member, visit })} />}
          />
        )}
      </LoadState>
      {opened && (
        <VisitDialog
          eventId={eventId}
          {...opened}
          member={currentOf(members.data, opened.member)}
          onClose={() => setOpened(undefined)}
        />
      )}
    </>
  );
}

/**
 * The expanded part of a member's row. Without a visit as second argument `leftFor` counts what
 * every visit took, so of 3 tickets with 1 used it leaves 2, and 3 - 2 gives 1 checked in.
 */
function Visits({ member, onUpdate }: { member: Member; onUpdate: (visit: Visit) => void }) {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  const format = useFormat();
  const { tickets, items } = member;
  const visits = standingVisits(member.visits);
  // Names the tickets first and then the items with their counts, both in the member's order
  // rather than in the visit's. With `collected` { 1: 1, 2: 3 } item 2 reads as "3 × Interval
  // drink" if that is its name; an item with no count or a count of 0 is left out.
  const takenAt = ({ ticketIds, collected }: Visit) => [
    ...tickets.filter(({ id }) => ticketIds.includes(id)).map(({ name }) => name),
    ...items.filter(({ id }) => collected[id]).map(({ id, name }) => `${format.number(collected[id])} × ${name}`),
  ];
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      {tickets.length > 0 && (
        <p>
          {t("checkedInOutOf", { checkedIn: tickets.length - leftFor(member).tickets.length, total: tickets.length })}
        </p>
      )}
      {!visits.length && <p className="tw:text-ink-soft">{t("noVisitsYet")}</p>}
      {visits.map((visit) => (
        <div key={visit.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1">
          <span className="tw:font-medium">{format.moment(visit.createdAt)}</span>
          <span className="tw:grow tw:text-ink-soft">{format.and(takenAt(visit))}</span>
          <Button variant="tertiary" size="xs" fitContent onClick={() => onUpdate(visit)}>
            {t("updateVisit")}
          </Button>
        </div>
      ))}
    </div>
  );
}
