/*
 * Shows the tasks about one record in a card, with a panel for the opened task and a dialog for a
 * new one. The list shows the tasks that pass `isAbout`, in the order of `compareTasks`; the panel
 * gets the same ones as `inOrder`, beside the full `tasks`. List and panel open a task through the
 * same `opened`, and both use the same `actions`, whose own dialog is drawn at the end of the
 * card.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { isAbout, type About } from "./subject";
import { useTaskSuggestions } from "./task-suggestions";
import type { EmTask } from "./tasks";
import { NewTaskDialog } from "./tasks/NewTaskDialog";
import { useTaskStatuses } from "./tasks/task-lists";
import { compareTasks } from "./tasks/task-order";
import { TaskList } from "./tasks/TaskList";
import { TaskPanel } from "./tasks/TaskPanel";
import { useTaskActions } from "./tasks/useTaskActions";

/** The tasks about one record, which open over the page. It has loaded the catalogue "mobile". */
export function TasksAbout(about: About) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  // `all` tells how the loading stands, and `tasks` has the rows. The panel also waits for
  // `all.data`, so a task that is already marked as open isn't looked for before the tasks have
  // been read.
  const { all, tasks } = useTaskSuggestions();
  const statuses = useTaskStatuses();
  const actions = useTaskActions();
  const [address] = useSearchParams();
  const opened = useOpenRecord("task");
  const [isAdding, setAdding] = useState(false);
  const shown = tasks.filter(isAbout(about)).toSorted(compareTasks);
  // Keeps the page's other parameters and replaces only the task: at `?tab=crew&task=3`, task 8
  // gets `?tab=crew&task=8`. Of a parameter that occurs more than once, `Object.fromEntries` keeps
  // the last value.
  const addressOf = (task: string) => `?${new URLSearchParams({ ...Object.fromEntries(address), task })}`;

  return (
    <Card
      title={t("title")}
      rightAction={
        actions.mayEdit && (
          <Button size="sm" variant="tertiary" onClick={() => setAdding(true)}>
            {t("add")}
          </Button>
        )
      }
    >
      <LoadState of={all} isEmpty={() => false}>
        {() =>
          shown.length === 0 ? (
            <p className="tw:text-ink-soft">{t("none")}</p>
          ) : (
            <TaskList
              groups={[{ key: "all", tasks: shown }]}
              statuses={statuses}
              subjectOf={nothing}
              waitsFor={() => 0}
              actions={actions}
              addressOf={addressOf}
              onOpen={opened.open}
              emptyTitle={t("none")}
            />
          )
        }
      </LoadState>
      {opened.id && all.data && (
        <TaskPanel
          key={opened.id}
          taskId={opened.id}
          tasks={tasks}
          inOrder={shown}
          onOpen={opened.open}
          actions={actions}
        />
      )}
      {isAdding && <NewTaskDialog about={about} onClose={() => setAdding(false)} />}
      {actions.dialog}
    </Card>
  );
}

/** The page says already what they are about. */
const nothing = (_: EmTask) => undefined;
