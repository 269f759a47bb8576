/*
 * Shows a searchable, paged table of ticket holders with the places they have, and lets a place be
 * given or taken back from each row's menu. Taking back starts straight from the menu entry with
 * the pick itself. Giving goes through state: the menu stores the holder, which mounts a dialog,
 * and the dialog books the selected session for that holder's ticket. The holders come from their
 * own paged query, while the sessions on offer come from the parent.
 */
import { useState } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { statusVariant } from "@/kit/badges/StatusBadge";
import { SelectField } from "@/kit/form/fields";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { labelled } from "@/kit/values/labelled";
import { useWorkspace } from "@/workspace/useWorkspace";
import { holdersQuery, type SessionHolder, type SessionRecord } from "../sessions";
import { useSessionActions } from "./useSessionActions";

/**
 * Decides which picks get an entry for giving back. An attended pick passes as well, since
 * cancelled alone is ruled out.
 */
const isHeld = ({ status }: SessionHolder["picks"][number]) => status !== "cancelled";

/** Who has which places, to give some more and take some back. */
export function HoldersPane({ sessions }: { sessions: SessionRecord[] }) {
  const { t, pickLabel, dateTimeLabel } = useSessionLabels(useOpenEvent().timezone);
  const { eventId } = useWorkspace();
  const holders = usePagedList(holdersQuery(eventId));
  // Also says whether the dialog is shown: a holder mounts it, undefined takes it away. The dialog
  // reads its title and ticket id from here, so it must be cleared on close.
  const [chosen, setChosen] = useState<SessionHolder>();
  const { book, giveBack } = useSessionActions(eventId);
  // Places can be given in open sessions alone. The same list fills the select and, when empty,
  // disables the menu entry, so the dialog isn't opened from there without options.
  const open = sessions.filter(({ status }) => status === "open");
  const { search } = holders.filterBar;

  // The dialog stands beside LoadState rather than inside it, so whether it is mounted depends on
  // the chosen holder and not on what LoadState shows.
  return (
    <>
      <FilterBar search={{ ...search, placeholder: t("holders.search") }} />
      <LoadState of={holders} isEmpty={() => holders.isEmpty} empty={<EmptyState title={t("holders.none")} />}>
        {() => (
          <DataTable
            {...holders.table}
            aria-label={t("panes.holders")}
            rowMenu={(holder) => [
              { label: t("holders.add"), disabled: !open.length, onClick: () => setChosen(holder) },
              ...holder.picks.filter(isHeld).map((pick) => ({
                label: labelled(t("holders.giveBack"), pick.title),
                // Gets the pick, whose own id differs in meaning from its sessionId: one holder's
                // place, not the session.
                onClick: () => giveBack.start(pick),
              })),
            ]}
            columns={[
              {
                key: "name",
                title: t("holders.name"),
                width: "minmax(180px, 2fr)",
                render: ({ name, email }) => <NotedCell notes={email}>{name}</NotedCell>,
              },
              { key: "ticketTypeName", title: t("holders.ticket"), width: "minmax(120px, 1fr)" },
              {
                key: "picks",
                title: t("panes.sessions"),
                width: "minmax(220px, 3fr)",
                isMobileSummary: true,
                // Cancelled picks keep their badge here though the menu leaves them out. A holder
                // with one picked and one cancelled place shows two badges and one entry for
                // giving back. Without any picks the cell shows a dash.
                render: ({ picks }) =>
                  picks.length ? (
                    <span className="tw:flex tw:flex-wrap tw:gap-1">
                      {picks.map(({ id, title, status }) => (
                        <Badge
                          key={id}
                          size="small"
                          variant={statusVariant(status, { picked: "orin", attended: "success" })}
                          text={labelled(title, pickLabel(status))}
                        />
                      ))}
                    </span>
                  ) : (
                    "—"
                  ),
              },
            ]}
          />
        )}
      </LoadState>
      {chosen && (
        <FormDialog
          size="sm"
          title={t("holders.addTitle", { name: chosen.name })}
          submitLabel={t("holders.add")}
          initialValues={{ sessionId: "" }}
          onSubmit={({ sessionId }) => book({ ticketId: chosen.id, sessionId })}
          onClose={() => setChosen(undefined)}
        >
          <SelectField
            name="sessionId"
            label={t("holders.session")}
            required
            options={open.map(({ id, title, startsAt }) => ({
              value: id,
              label: [title, dateTimeLabel(startsAt)].filter(Boolean).join(" · "),
            }))}
          />
        </FormDialog>
      )}
    </>
  );
}
