/*
 * Sums up who came to the sessions and who stayed away, then lists those sessions by how many
 * picked them. The sessions are first narrowed to those with usable counts, and both totals, the
 * longest bar and the table rows are drawn from that one narrowed list. When both totals are zero
 * an empty state takes the place of the figures and the table.
 */
import { useColumn } from "@/kernel/lists/columns";
import { StatStrip } from "@/kit/display/StatStrip";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { EmptyState } from "@/kit/status/EmptyState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { DataTable } from "@/kit/table/DataTable";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { isToCome } from "../event-clock";
import type { SessionRecord } from "../sessions";

/**
 * The two counts without their null, so that the sums and the bar can use them unchecked once
 * isHeld has passed a session.
 */
type Counted = SessionRecord & Record<"pickedCount" | "attendedCount", number>;

/**
 * A count of zero picks drops the session just as null does, while zero attended keeps it: a
 * session that was picked but that nobody came to still has to count as missed.
 */
const isHeld = (session: SessionRecord): session is Counted =>
  session.status !== "cancelled" && !!session.pickedCount && session.attendedCount !== null;

/** Nobody has stayed away from a session that is still on, or to come. */
const missedAt = ({ status, startsAt, endsAt, pickedCount, attendedCount }: Counted): number =>
  status === "finished" || !isToCome(endsAt || startsAt) ? pickedCount - attendedCount : 0;

export function AttendancePane({ sessions }: { sessions: SessionRecord[] }) {
  const { t } = useSessionLabels(useOpenEvent().timezone);
  const format = useFormat();
  const column = useColumn<Counted>();
  const held = sessions.filter(isHeld);
  const came = held.reduce((sum, { attendedCount }) => sum + attendedCount, 0);
  // A finished session with 40 picks and 30 attended adds 10; one with the same counts that is
  // still on adds 0.
  const missed = held.reduce((sum, session) => sum + missedAt(session), 0);
  // With no held session this is -Infinity, but then both sums are 0 and the return below comes
  // before any bar is drawn.
  const most = Math.max(...held.map(({ pickedCount }) => pickedCount));
  // This can also be reached with sessions in the list: 30 picks for a session still to come, with
  // nobody in yet, give 0 and 0.
  if (!came && !missed)
    return (
      <EmptyState iconName="calendar-2" title={t("attendance.emptyTitle")} description={t("attendance.emptyBody")} />
    );
  return (
    <>
      <StatStrip
        items={[
          { key: "came", label: t("attendance.came"), value: format.number(came) },
          { key: "missed", label: t("attendance.didNotCome"), value: format.number(missed) },
        ]}
      />
      <SectionTitle title={t("attendance.popular")} />
      <DataTable
        aria-label={t("attendance.popular")}
        data={held}
        getRowId={({ id }) => id}
        initialSort={{ key: "pickedCount", direction: "desc" }}
        columns={[
          { key: "title", title: t("form.title"), sortable: true, width: "minmax(180px, 3fr)" },
          column.count("pickedCount", t("holders.pickStatus.picked"), {
            isMobileSummary: true,
            width: "minmax(160px, 2fr)",
            // The bar is measured against the most picked session, not against capacity: 30 picks
            // where the highest is 40 fill 75 percent.
            render: ({ pickedCount }) => (
              <span className="tw:flex tw:w-full tw:items-center tw:gap-3">
                <ProgressBar size="thin" hasDotAtZero={false} value={(pickedCount / most) * 100} />
                {format.number(pickedCount)}
              </span>
            ),
          }),
          column.count("attendedCount", t("attendance.came")),
          column.count("missed", t("attendance.didNotCome"), { value: missedAt }),
        ]}
      />
    </>
  );
}
