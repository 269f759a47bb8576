/*
 * Shows the open tasks of a hub in a card, each linked to its place in the tasks section. The
 * server gives the number of open tasks and a list that may be shorter, so the number decides what
 * is said and the list only fills the rows.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { RecordRow } from "@/kit/display/RecordList";
import { useWorkspace } from "@/workspace/useWorkspace";
import { sectionAddress } from "@/workspace/sections";
import { HubCard, HubNote } from "../HubCard";
import { useHubFormat } from "./useHubFormat";
import type { OpenTasks } from "./hubs";

/** What is still to be done for an act, at a stage or on a day. */
export function HubTasksCard({ tasks, onOpen }: { tasks: OpenTasks; onOpen?: () => void }) {
  const { t } = useTranslation("eventHubs");
  return (
    <HubCard title={t("performer.metrics.tasks")} icon="check-rounded" onOpen={onOpen}>
      <HubTaskList tasks={tasks} />
    </HubCard>
  );
}

function HubTaskList({ tasks: { open, items } }: { tasks: OpenTasks }) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "common" });
  const format = useHubFormat();
  const { eventId } = useWorkspace();
  // Goes by the count and not by the list. With 8 open and 5 items, five rows are followed by a
  // note about 3 more; with none open the items are ignored.
  if (!open) return <HubNote>{t("noTasks")}</HubNote>;
  return (
    <>
      {items.map(({ id, title, dueDate }) => (
        <RecordRow
          key={id}
          title={
            <Link to={sectionAddress(eventId, "tasks", { task: id })} className="tw:text-inherit tw:hover:underline">
              {title}
            </Link>
          }
        >
          {dueDate && t("due", { date: format.day(dueDate) })}
        </RecordRow>
      ))}
      {open > items.length && <HubNote>{t("moreTasks", { count: open - items.length })}</HubNote>}
    </>
  );
}
