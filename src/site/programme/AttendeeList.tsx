/*
 * Shows the people of a networking directory in a searchable, paged table and lets one be removed.
 * The row menu only stores the chosen person, which opens a dialog for the reason. Confirming
 * passes the person and the reason to the removal action, and closing clears the choice.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { comma } from "@/kit/values/sentences";
import { useNetworkingLabels } from "../useNetworkingLabels";
import type { Attendee } from "./networking";
import { useNetworkingActions } from "./useNetworkingActions";

/** The ticket holders who have joined the directory. */
export function AttendeeList({ eventId, people }: { eventId: string; people: Attendee[] }) {
  const { t, countLabel } = useNetworkingLabels();
  const { removePerson } = useNetworkingActions(eventId);
  // Keeps the whole person, since the dialog needs the name for its title and the action takes the
  // person itself. Unlike the cancelling of a meeting, a removal demands a reason: `required`
  // carries the message for an empty one.
  const [removed, setRemoved] = useState<Attendee>();
  // Stands after the hooks, which must run in the same order on every render. A search without
  // matches is another case, with its own text in the table.
  if (!people.length)
    return <EmptyState iconName="users" title={t("people.emptyTitle")} description={t("people.emptyBody")} />;
  // Goes into the text twice: as a plain number to choose the plural, and formatted for reading.
  const count = people.length;
  return (
    <>
      <p className="tw:text-ink-soft">{t("counts.people", { count, formatted: countLabel(count) })}</p>
      <DataTable
        aria-label={t("views.people")}
        data={people}
        getRowId={({ id }) => id}
        isSearchable
        isPaginationEnabled
        initialSort={{ key: "name", direction: "asc" }}
        emptyViewProps={{ emptyDataTitle: t("people.filtered") }}
        columns={[
          {
            key: "name",
            title: t("people.name"),
            sortable: true,
            width: "minmax(200px, 2fr)",
            render: ({ name, jobTitle, company }) => (
              <NotedCell notes={[jobTitle, company]}>
                <span className="tw:font-medium tw:text-ink">{name}</span>
              </NotedCell>
            ),
          },
          {
            key: "about",
            title: t("people.about"),
            width: "minmax(240px, 4fr)",
            // The rendered cell is made of elements, so this gives its content as plain text:
            // interests "food" and "jazz" with "a band" give "food jazz a band". A missing
            // `lookingFor` joins as empty text.
            value: ({ interests, lookingFor }) => [...interests, lookingFor].join(" "),
            // The interests become a note under the text, left out when there are none.
            render: ({ interests, lookingFor }) => (
              <NotedCell notes={interests.length > 0 && t("people.interests", { interests: interests.join(comma()) })}>
                <span className="tw:whitespace-pre-line">{lookingFor || "—"}</span>
              </NotedCell>
            ),
          },
        ]}
        rowMenu={(person) => [{ label: t("people.remove"), variant: "danger", onClick: () => setRemoved(person) }]}
      />
      {removed && (
        <ReasonDialog
          title={t("people.removeTitle", { name: removed.name })}
          body={t("people.removeBody")}
          confirmLabel={t("actions.remove")}
          tone="danger"
          label={t("people.reason")}
          maxLength={255}
          required={t("errors.reasonRequired")}
          onConfirm={(reason) => removePerson({ person: removed, reason })}
          onClose={() => setRemoved(undefined)}
        />
      )}
    </>
  );
}
