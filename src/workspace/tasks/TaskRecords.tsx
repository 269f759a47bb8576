// What people add to a task: comments, files and the time that it took.
import { useQuery } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { notifyError } from "@/kernel/store/notices";
import { useUpload } from "@/kernel/uploads/useUpload";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { toSafeAddress } from "@/kit/values/web-address";
import { useDuration } from "../EstimateSelect";
import { taskDetails } from "./task-details";
import type { EmTask } from "../tasks";
import { TaskPart, useTaskEntries } from "./TaskPart";

interface PartProps {
  task: EmTask;
  /**
   * Governs adding and removing; the entries themselves are shown either way.
   */
  mayEdit: boolean;
}

/**
 * `TaskPart` lays out each entry as a flex row. Without `min-w-0` long content could keep this
 * cell from shrinking and push the menu outwards.
 */
const ENTRY = "tw:min-w-0 tw:grow";

/**
 * Lists the comments and, for those who may edit, puts a form below them. The button stays
 * disabled while the text is blank, and the text is trimmed on sending, so "  Call back " is
 * stored as "Call back". The draft's name holds the task id, which keeps a comment begun on one
 * task apart from those begun on others.
 */
export function TaskComments({ task, mayEdit }: PartProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.comments" });
  const format = useFormat();
  const comments = useQuery(taskDetails.comments(useOpenEvent().id, task.id));
  // The question of `remove.start` is shown by `remove.dialog`, so that dialog has to be rendered
  // below for a removal to go ahead.
  const { add, remove } = useTaskEntries(task.id, "comments");
  // The same for all comments, so it is made once here and sent along with the id of the one to
  // remove.
  const question = { title: t("removeTitle"), message: t("removeMessage"), confirmLabel: t("remove") };
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <TaskPart title={t("title")} of={comments} none={t("none")}>
        {({ id, bodyMd, customerName, createdAt }) => (
          <>
            <div className={ENTRY}>
              <NotedCell notes={[customerName, format.moment(createdAt)]}>
                <span className="tw:whitespace-pre-line">{bodyMd}</span>
              </NotedCell>
            </div>
            {mayEdit && (
              <RowMenu
                name={t("by", { name: customerName })}
                actions={[{ label: t("remove"), variant: "danger", onClick: () => remove.start({ id, question }) }]}
              />
            )}
          </>
        )}
      </TaskPart>
      {mayEdit && (
        <Form
          clearsOnSubmit
          aria-label={t("title")}
          draftName={`comment ${task.id}`}
          initialValues={{ body: "" }}
          onSubmit={({ body }) => add({ body_md: body.trim() })}
        >
          {({ values }) => (
            <>
              <TextAreaField name="body" label={t("field")} placeholder={t("placeholder")} rows={2} />
              <SubmitButton variant="tertiary" disabled={!values.body.trim()}>
                {t("add")}
              </SubmitButton>
              <AskOnLeaving recordParams={["task"]} />
            </>
          )}
        </Form>
      )}
      {remove.dialog}
    </div>
  );
}

/**
 * Adding a file takes two steps: the file is uploaded, and then its name and the resulting address
 * are posted as an entry of the task. An upload that fails posts nothing and raises a notice, so
 * the list doesn't gain an entry without a file behind it.
 */
export function TaskFiles({ task, mayEdit }: PartProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.files" });
  const format = useFormat();
  const files = useQuery(taskDetails.attachments(useOpenEvent().id, task.id));
  const { add, remove } = useTaskEntries(task.id, "attachments");
  // The file input is hidden; the visible button opens its picker by clicking it through this ref.
  const input = useRef<HTMLInputElement>(null);
  // The first callback links the two steps: it runs with the address of the uploaded file and
  // starts the write that makes the entry.
  const upload = useUpload(
    (url, { name }) => add.start({ name, url }),
    () => notifyError(t("failed")),
  );
  // Spans both steps, so the button stays disabled until the entry is written and not just until
  // the upload ends. When there is no progress to show, the label falls back to 100 percent.
  const isBusy = upload.uploading || add.isPending;
  return (
    <>
      <TaskPart
        title={t("title")}
        of={files}
        none={t("none")}
        action={
          mayEdit && (
            <>
              <Button size="sm" variant="tertiary" disabled={isBusy} onClick={() => input.current?.click()}>
                {isBusy ? t("adding", { percent: format.percent(upload.progress ?? 100) }) : t("add")}
              </Button>
              <input
                ref={input}
                hidden
                type="file"
                aria-label={t("add")}
                onChange={({ target }) => {
                  // The list of files can be empty, for instance after a cancelled choice, and
                  // then nothing is started.
                  if (target.files?.[0]) void upload.start(target.files[0]);
                  // Without this, choosing the same file again, say after a failed upload, would
                  // not count as a change and nothing would happen. It has to follow the line
                  // above, because emptying the value also empties `files`.
                  target.value = "";
                }}
              />
            </>
          )
        }
      >
        {({ id, name, url, customerName, createdAt }) => (
          <>
            <div className={ENTRY}>
              <NotedCell notes={[customerName, format.moment(createdAt)]}>
                <a href={toSafeAddress(asset(url)) ?? undefined} target="_blank" rel="noreferrer">
                  {name}
                </a>
              </NotedCell>
            </div>
            {mayEdit && (
              <RowMenu
                name={name}
                actions={[
                  {
                    label: t("remove"),
                    variant: "danger",
                    // The question is made per entry here, since its message names the file.
                    onClick: () =>
                      remove.start({
                        id,
                        question: {
                          title: t("removeTitle"),
                          message: t("removeMessage", { name }),
                          confirmLabel: t("remove"),
                        },
                      }),
                  },
                ]}
              />
            )}
          </>
        )}
      </TaskPart>
      {remove.dialog}
    </>
  );
}

/**
 * Lists the time logged on a task, with the sum in the heading. New time is entered in a dialog
 * whose minutes start as null, so the field opens empty instead of showing a 0 that its minimum of
 * 1 would refuse. The note is optional and is trimmed before it is sent.
 */
export function TaskTime({ task, mayEdit }: PartProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.time" });
  const format = useFormat();
  // Turns a number of minutes into text for display. Despite the name it saves nothing; `add` and
  // `remove` do that.
  const write = useDuration();
  const logs = useQuery(taskDetails.timeLogs(useOpenEvent().id, task.id));
  const { add, remove } = useTaskEntries(task.id, "time-logs");
  // Mounts the dialog instead of merely hiding it. Its draft is filed under the task id, so
  // half-entered time for one task doesn't turn up on another.
  const [isLogging, setLogging] = useState(false);
  // Logs of 30, 45 and 15 minutes give 90. The sum is 0 until the logs have arrived as well as
  // when there are none, and the heading then leaves it out.
  const spent = (logs.data ?? []).reduce((sum, { minutes }) => sum + minutes, 0);
  return (
    <>
      <TaskPart
        title={spent ? labelled(t("title"), write(spent)) : t("title")}
        of={logs}
        none={t("none")}
        action={
          mayEdit && (
            <Button size="sm" variant="tertiary" onClick={() => setLogging(true)}>
              {t("add")}
            </Button>
          )
        }
      >
        {({ id, minutes, note, customerName, createdAt }) => (
          <>
            <div className={ENTRY}>
              <NotedCell notes={[note, customerName, format.moment(createdAt)]}>{write(minutes)}</NotedCell>
            </div>
            {mayEdit && (
              <RowMenu
                name={`${write(minutes)}, ${customerName}`}
                actions={[
                  {
                    label: t("remove"),
                    variant: "danger",
                    // The message gives both the time and the person, since logs have no title by
                    // which to tell them apart.
                    onClick: () =>
                      remove.start({
                        id,
                        question: {
                          title: t("removeTitle"),
                          message: t("removeMessage", { time: write(minutes), name: customerName }),
                          confirmLabel: t("remove"),
                        },
                      }),
                  },
                ]}
              />
            )}
          </>
        )}
      </TaskPart>
      {isLogging && (
        <FormDialog
          size="sm"
          title={t("addTitle")}
          draftPlace={`time/${task.id}`}
          initialValues={{ minutes: null as number | null, note: "" }}
          onSubmit={({ minutes, note }) => add({ minutes, note: note.trim() })}
          onClose={() => setLogging(false)}
        >
          <NumberField name="minutes" label={t("minutes")} min={1} required isFirst />
          <TextField name="note" label={t("note")} />
        </FormDialog>
      )}
      {remove.dialog}
    </>
  );
}
