/*
 * Shows the settings of a task as fields that write on change, with no form around them; only the
 * repetition goes through a dialog. Status is handed to `onChangeStatus`, and the rest goes
 * through `change` of the task collection. The fields keep no copy of their values: they show what
 * the `task` prop says, so a new value appears once a changed task is passed down. The one piece
 * of state is whether the repeat dialog is open.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { EstimateSelect } from "../EstimateSelect";
import { EM_MODULES } from "../modules";
import { SubjectPicker } from "../SubjectPicker";
import { PRIORITIES, priorityOf } from "../task-words";
import { tasks as taskList, type EmTask } from "../tasks";
import { useCollection } from "../useCollection";
import { describeRecurrenceRule } from "./recurrence-words";
import { RepeatDialog } from "./RepeatDialog";
import { useTaskStatuses } from "./task-lists";

interface TaskSettingsProps {
  task: EmTask;
  mayEdit: boolean;
  /**
   * Kept apart from `change` because `TaskPanel` passes it on to `actions.setStatus`, the same way
   * that a change of status on the board takes.
   */
  onChangeStatus: (task: EmTask, status: string) => void;
}

/** What is chosen for a task, each saved at once. */
export function TaskSettings({ task, mayEdit, onChangeStatus }: TaskSettingsProps) {
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  const { change } = useCollection(taskList);
  const statuses = useTaskStatuses();
  const [isRepeatOpen, setRepeatOpen] = useState(false);
  // An empty description is taken to mean that the task doesn't repeat: the text and the button's
  // label below both follow it, not the rule itself.
  const repeats = describeRecurrenceRule(task.recurrenceRule, format);

  // Builds the three plain selects. `name` picks the label's translation and forms the id that
  // ties label and control together, so `status` gives `task-status`. A value that is not among
  // the options, such as a status missing from the list, leaves the select empty with its
  // placeholder. Clearing, or picking the value already set, writes nothing. It is called as a
  // function because a component defined during render would be a new type each time and would
  // remount its select.
  const choice = (
    name: string,
    value: string,
    options: { value: string; label: string }[],
    onChange: (value: string) => void,
  ) => (
    <Setting id={`task-${name}`} label={t(`tasks.form.${name}`)}>
      <Select
        id={`task-${name}`}
        size="sm"
        disabled={!mayEdit}
        options={options}
        value={options.find((option) => option.value === value) ?? null}
        placeholder={t("tasks.otherStatus")}
        onChange={(option) => option && option.value !== value && onChange(option.value)}
      />
    </Setting>
  );

  // The select hands back the module as a plain string, so it is looked up in `EM_MODULES` to
  // regain its narrower type. The options come from that same array, so the lookup finds it. The
  // estimate has a stricter condition than its neighbours, as it also waits for the task to have a
  // version.
  return (
    <section aria-label={t("tasks.details.settings")} className="tw:flex tw:flex-col tw:gap-3">
      <SectionHeader level={3} title={t("tasks.details.settings")} />
      {choice(
        "status",
        task.status,
        statuses.map(({ key, label }) => ({ value: key, label })),
        (status) => onChangeStatus(task, status),
      )}
      {choice(
        "priority",
        priorityOf(task),
        PRIORITIES.map((value) => ({ value, label: t(`tasks.priorities.${value}`) })),
        (priority) => void change(task, { priority }),
      )}
      {choice(
        "module",
        task.module,
        EM_MODULES.map((value) => ({ value, label: t(`modules.${value}`) })),
        (module) => void change(task, { module: EM_MODULES.find((each) => each === module) }),
      )}
      <Setting id="task-subject" label={t("tasks.form.subject")}>
        <SubjectPicker
          id="task-subject"
          size="sm"
          disabled={!mayEdit}
          value={task.subject}
          onChange={(subject) => void change(task, { subject })}
        />
      </Setting>
      <Setting id="task-estimate" label={t("taskEstimate.label")}>
        <EstimateSelect
          id="task-estimate"
          size="sm"
          minutes={task.estimatedMinutes}
          // Until the server has the task, it has no version.
          disabled={!mayEdit || !task.version}
          onChange={(estimatedMinutes) => void change(task, { estimatedMinutes })}
        />
      </Setting>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:text-sm">
        <span>{repeats ? `↻ ${repeats}` : t("tasks.details.doesntRepeat")}</span>
        {mayEdit && (
          <Button size="sm" variant="tertiary" onClick={() => setRepeatOpen(true)}>
            {t(repeats ? "tasks.details.changeRepeat" : "tasks.details.repeat")}
          </Button>
        )}
      </div>
      {isRepeatOpen && (
        <RepeatDialog
          rule={task.recurrenceRule}
          dueDate={task.dueDate}
          onSave={(recurrenceRule) => change(task, { recurrenceRule })}
          onClose={() => setRepeatOpen(false)}
        />
      )}
    </section>
  );
}

/**
 * `id` must be the one given to the control inside, or the label would point at nothing. Being a
 * `const`, this can stand below its use only because `TaskSettings` reads it when rendering, after
 * the module has been evaluated.
 */
const Setting = ({ id, label, children }: { id: string; label: string; children: ReactNode }) => (
  <FormControl label={label} htmlFor={id}>
    {children}
  </FormControl>
);
