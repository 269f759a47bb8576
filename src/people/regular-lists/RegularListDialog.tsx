/*
 * Lets a user schedule a list by e-mail, manage the existing schedules and fetch the files already
 * made. The dialog loads everything in one query and shows the schedules once it has arrived and
 * the user may export. Creating, changing, stopping and making a file at once are separate writes
 * that refresh the same path, so the rows follow from the reloaded lists and not from local
 * copies. The one piece of local state is which schedule is being edited.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { currentOf } from "@/kernel/lists/current-of";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import { ExportRunRow } from "./ExportRunRow";
import { bodyOf, regularListsPath, regularListsQuery } from "./regular-lists";
import type { RegularList, RegularLists, Schedule, ScheduleDraft } from "./regular-lists";
import { ScheduleFields } from "./ScheduleFields";
import { ScheduleRow } from "./ScheduleRow";
import { useExportDownload } from "./useExportDownload";

interface RegularListDialogProps {
  eventId: string;
  kind: RegularList;
  onClose: () => void;
}

/** Sends one of the workspace's lists to teammates by e-mail, every day or week, or makes its file at once. */
export function RegularListDialog({ eventId, kind, onClose }: RegularListDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  // Whether the user may export is part of the loaded data, so the refusal can't be shown before
  // the query has answered.
  const lists = useQuery(regularListsQuery(eventId, kind));
  return (
    <BaseModal isOpen size="lg" title={t("title", { list: t(`kinds.${kind}`) })} onClose={onClose}>
      <LoadState of={lists} failedTitle={t("loadError")}>
        {(data) =>
          data.mayExport ? (
            <Schedules eventId={eventId} kind={kind} lists={data} />
          ) : (
            <Callout iconName="lock">{t("notAllowed")}</Callout>
          )
        }
      </LoadState>
    </BaseModal>
  );
}

/**
 * The values that an empty form starts with. It stands outside the component, so each render
 * passes the same object. Nobody is chosen to receive the list, and contacts are left out unless
 * asked for.
 */
const NEW: ScheduleDraft = { frequency: "weekly", weekday: 1, time: "08:00", recipientIds: [], includeContacts: false };

function Schedules({ eventId, kind, lists }: Omit<RegularListDialogProps, "onClose"> & { lists: RegularLists }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const path = regularListsPath(eventId);
  // Holds the schedule as it was when Edit was pressed. The form looks up its current state in the
  // loaded lists through currentOf, and undefined means that the form is closed.
  const [edited, setEdited] = useState<Schedule>();
  // Every write below spreads this in, so a change to the refreshed path or the wording of
  // failures reaches all four.
  const shared = { refreshes: { path }, failure: describeLogisticsFailure };
  const create = useWrite({
    // The form's values don't say which list they are for, so the kind is added here.
    write: (draft: ScheduleDraft, attempt) => apiClient.post(path, { kind, ...bodyOf(draft) }, attempt),
    success: t("toasts.scheduled"),
    ...shared,
  });
  const update = useWrite({
    // The changes may be partial: pausing sends just is_paused, while the edit form sends the
    // whole body. The version comes from the schedule that was passed in, so callers must hand
    // over the one that the user was looking at.
    write: ({ schedule, changes }: { schedule: Schedule; changes: object }) =>
      apiClient.patch(`${path}/${schedule.id}`, { ...changes, expected_version: schedule.version }),
    success: t("toasts.saved"),
    ...shared,
  });
  const remove = useWrite({
    // The expected version travels as a query parameter here, whereas an update carries it in the
    // body.
    write: ({ id, version }: Schedule) => apiClient.delete(`${path}/${id}`, { params: { expected_version: version } }),
    success: t("toasts.stopped"),
    confirm: { title: t("stopTitle"), message: t("stopBody"), confirmLabel: t("stop"), tone: "danger" },
    ...shared,
  });
  const makeNow = useWrite({
    // Takes a single value from the form, whether contacts are included. The frequency, time and
    // recipients don't matter for a file that is made at once.
    write: async (includeContacts: boolean, attempt) =>
      readAnswer(
        record({ status: text }),
        await apiClient.post(`${path}/runs`, { kind, include_contacts: includeContacts }, attempt),
      ),
    // The request can succeed although making the file failed, so the status in the answer has to
    // be checked. A file that was made gets no message here and shows up in the refreshed list of
    // files.
    onSuccess: ({ status }) => status === "failed" && notifyError(t("toasts.failed")),
    ...shared,
  });
  // One download object serves all the file rows, so while one file is being fetched the buttons
  // of the others are disabled too.
  const download = useExportDownload(eventId);

  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <p className="tw:text-ink-soft">{sentences(t("explain", { timezone: lists.timezone }), t("untilStopped"))}</p>
      <Form<ScheduleDraft> aria-label={t("button")} clearsOnSubmit initialValues={NEW} onSubmit={create}>
        {({ values }) => (
          <>
            <ScheduleFields lists={lists} />
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <SubmitButton>{t("schedule")}</SubmitButton>
              <Button
                variant="tertiary"
                data-confirms
                isLoading={makeNow.isPending}
                onClick={() => makeNow.start(values.includeContacts)}
              >
                {t("makeNow")}
              </Button>
            </div>
          </>
        )}
      </Form>
      <Rows title={t("schedulesTitle")} none={t("noSchedules")}>
        {lists.schedules.map((schedule) => (
          <ScheduleRow
            key={schedule.id}
            schedule={schedule}
            isSaving={update.isPending}
            onEdit={() => setEdited(schedule)}
            onPause={(isPaused) => update.start({ schedule, changes: { is_paused: isPaused } })}
            onStop={() => remove.start(schedule)}
          />
        ))}
      </Rows>
      <Rows title={t("filesTitle")} none={t("noFiles")}>
        {lists.runs.map((run) => (
          <ExportRunRow
            key={run.id}
            run={run}
            isDownloading={download.isPending}
            onDownload={() => download.start(run.id)}
          />
        ))}
      </Rows>
      {edited && (
        <FormDialog
          title={t("title", { list: t(`kinds.${kind}`) })}
          initialValues={withReaders(currentOf(lists.schedules, edited), lists.people)}
          onSubmit={(schedule) => update({ schedule, changes: bodyOf(schedule) })}
          onClose={() => setEdited(undefined)}
        >
          <ScheduleFields lists={lists} />
        </FormDialog>
      )}
      {remove.dialog}
    </div>
  );
}

/** Whoever has left the team since doesn't get the list, and has no name any more. */
const withReaders = (schedule: Schedule, people: RegularLists["people"]): Schedule => ({
  ...schedule,
  recipientIds: schedule.recipientIds.filter((id) => people.some(({ customerId }) => customerId === id)),
});

/**
 * The children must be an array, since its length decides between the list and the text for none.
 * An empty array is truthy in JavaScript, so testing the children themselves would show an empty
 * list.
 */
const Rows = ({ title, none, children }: { title: string; none: string; children: ReactNode[] }) => (
  <Part title={title}>
    {children.length ? <RecordList>{children}</RecordList> : <p className="tw:text-ink-soft">{none}</p>}
  </Part>
);
