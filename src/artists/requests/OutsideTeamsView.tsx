/*
 * Lists the file requests of an event with their teams, due time, progress and status. The list
 * section takes the collection and the callbacks given here, and hands a request to the form or
 * the drawer. Progress is counted from each request's targets whenever the cell renders, so no
 * separate tally has to be kept in step. The event is needed to tell whether an accepted file
 * expires too early.
 */
import { runsOutBeforeEnd } from "@/kernel/events/event-time";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NotedCell } from "@/kit/table/NotedCell";
import { comma } from "@/kit/values/sentences";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { ListSection } from "@/workspace/ListSection";
import { fileRequests, type FileRequest } from "./file-requests";
import { FileRequestDrawer } from "./FileRequestDrawer";
import { FileRequestForm } from "./FileRequestForm";
import { useFileRequestMutations } from "./useFileRequestMutations";

/** What outside teams are asked to send, and who still owes it. */
export function OutsideTeamsView() {
  const { t, dateTimeLabel } = useFileRequestLabels();
  const { close, reopen } = useFileRequestMutations();
  const event = usePlannedEvent();
  // Compares the status exactly, so a target in any other state adds nothing to the count.
  const countOf = ({ targets }: FileRequest, state: string) => targets.filter(({ status }) => status === state).length;
  // The search looks at the title, the details and the name of each team asked, so typing a team's
  // name finds its requests. Only a request whose status is "open" can be closed; any other status
  // offers reopening instead.
  return (
    <ListSection
      of={fileRequests}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "notes", title: t("emptyTitle"), hint: t("emptyBody") }}
      add={t("actions.ask")}
      searched={({ title, details, targets }) => [title, details, ...targets.map(({ name }) => name)]}
      form={(request, { onClose }) => <FileRequestForm request={request} onClose={onClose} />}
      drawer={(request, does) => <FileRequestDrawer request={request} {...does} />}
      stepsOf={(request) => [
        request.status === "open"
          ? { label: t("actions.closeRequest"), onClick: () => close.start(request) }
          : { label: t("actions.reopen"), onClick: () => reopen.start(request) },
      ]}
      removal={({ title }) => ({
        title: t("removal.title"),
        message: t("removal.message", { title }),
        notice: t("toasts.deleted"),
      })}
      columns={[
        {
          key: "title",
          title: t("columns.request"),
          sortable: true,
          width: "minmax(220px, 3fr)",
          // The teams' names stand as a note under the title, joined by the separator from
          // `comma()`.
          render: ({ title, targets }) => (
            <NotedCell notes={targets.map(({ name }) => name).join(comma())}>
              <span className="tw:font-medium tw:text-ink">{title}</span>
            </NotedCell>
          ),
        },
        {
          key: "dueAt",
          title: t("columns.due"),
          sortable: true,
          width: "minmax(150px, 1fr)",
          render: ({ dueAt }) => dateTimeLabel(dueAt),
        },
        {
          key: "answers",
          title: t("columns.answers"),
          width: "minmax(160px, 1fr)",
          render: (request) => {
            // With five targets, of which three are accepted and one is received, the cell reports
            // 3 of 5 and notes one to check. The fifth shows only in the total.
            const toCheck = countOf(request, "received");
            const progress = { accepted: countOf(request, "accepted"), total: request.targets.length };
            // Looks at accepted files only, and one such file is enough. A target without an
            // expiry date never counts as too short.
            const isTooShort = request.targets.some(
              ({ status, expiresOn }) => status === "accepted" && !!expiresOn && runsOutBeforeEnd(expiresOn, event),
            );
            // Notes that don't apply are left in as false. The test `toCheck > 0` matters here, as
            // a bare count would put the number 0 in the list.
            const notes = [toCheck > 0 && t("columns.toCheck", { count: toCheck }), isTooShort && t("drawer.tooShort")];
            return <NotedCell notes={notes}>{t("columns.progress", progress)}</NotedCell>;
          },
        },
        {
          key: "status",
          title: t("columns.status"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(110px, 1fr)",
          render: ({ status }) => <StatusBadge status={status} texts="eventFileRequests:status" />,
        },
      ]}
    />
  );
}
