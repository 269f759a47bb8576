/*
 * Lists the event's calls, newest first, beside the write-up and transcript of the opened one, and
 * lets those with the right send the notetaker to a call or call it off. Both go through the same
 * collection: sending adds a meeting, calling off changes its status to "cancelled". One state
 * says which of the two dialogs is open, while the question before calling off comes from
 * `useConfirm` and is drawn at the end of the section. Calls that have been analyzed are also
 * handed on for follow-up suggestions.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { meetingsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { meetings as meetingList, type EmMeeting } from "@/workspace/conversations";
import { useSuggestedFollowUps } from "@/workspace/task-suggestions";
import { useCollection } from "@/workspace/useCollection";
import { useSubjectNames } from "@/workspace/useSubjectNames";
import { useWorkspace } from "@/workspace/useWorkspace";
import { MailboxConnectionsModal } from "../MailboxConnectionsModal";
import { ListAndOpened } from "./ListAndOpened";
import { meetingPlatform } from "./meeting-link";
import { MeetingListItem, MeetingStatus, statusWord } from "./MeetingListItem";
import { MeetingNotes } from "./MeetingNotes";
import { MeetingTranscript } from "./MeetingTranscript";

const { anchors } = meetingsWalkthrough;

/** The calls about this event to which Orin's notetaker was sent, and her notes. */
export function MeetingsSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "meetings" });
  const { isLive, permissions } = useWorkspace();
  const meetings = useCollection(meetingList);
  // The types are taken from the rows as they are, repeats included; `nameOf` then gives the list
  // the name for each call's subject.
  const { nameOf } = useSubjectNames(meetings.rows.map(({ subject }) => subject.type));
  // One value for both dialogs, so they can't be open at the same time; undefined means neither.
  const [open, setOpen] = useState<"connections" | "form">();
  const question = useConfirm();
  // Covers sending and calling off. Making tasks of the notes goes by `canManageTasks` instead.
  const maySend = permissions.canConfigureOrin;
  // Depends on the data having arrived and not on there being a call, as the send button it can
  // point at stands outside the list.
  useWalkthrough(meetingsWalkthrough, { enabled: !!meetings.data });
  // Only a finished write-up is handed over; a call joins once its status turns to "analyzed".
  useSuggestedFollowUps(
    "meeting",
    meetings.rows.filter(({ status }) => status === "analyzed"),
  );

  // Asks first and changes the status only after a yes. The meeting stays in the list as
  // "cancelled", and its button goes, since that is drawn only for "waiting" and "recording". A
  // refused change is caught here, which is why the click can leave the promise alone with `void`.
  async function callOff(meeting: EmMeeting): Promise<void> {
    const isSure = await question.confirm({
      title: t("cancelTitle"),
      message: t("cancelBody"),
      confirmLabel: t("cancelConfirm"),
      cancelLabel: t("keep"),
      tone: "danger",
    });
    // The user hears of a refusal already.
    if (isSure)
      await meetings.change(meeting, { status: "cancelled" }).then(
        () => notifySuccess(t("notetakerCancelled")),
        () => {},
      );
  }

  // A sorted copy, leaving the collection's rows as they are. Comparing as text holds as long as
  // all start times share one format and zone.
  const shown = meetings.rows.toSorted((one, other) => other.startedAt.localeCompare(one.startedAt));
  // Without the right this is false, and the section gets no main action.
  const send = maySend && (
    <Button data-walkthrough={anchors.send} onClick={() => setOpen("form")}>
      {t("sendNotetaker")}
    </Button>
  );
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={send}
      secondaryActions={[(isLive || maySend) && { label: t("howItWorks"), onClick: () => setOpen("connections") }]}
    >
      <LoadState
        of={meetings}
        failedTitle={t("loadFailedTitle")}
        empty={<EmptyState iconName="microphone-2" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <ListAndOpened
            rows={shown}
            name="meeting"
            label={t("listLabel")}
            walkthroughId={anchors.calls}
            list={(openId, openMeeting) => (
              <ul className="tw:divide-y tw:divide-line">
                {shown.map((meeting) => (
                  <li key={meeting.id}>
                    <MeetingListItem
                      meeting={meeting}
                      subjectName={nameOf(meeting.subject)}
                      isSelected={meeting.id === openId}
                      onSelect={() => openMeeting(meeting.id)}
                    />
                  </li>
                ))}
              </ul>
            )}
          >
            {(meeting) => (
              <>
                <Card
                  title={meeting.title}
                  addition={<MeetingStatus status={meeting.status} />}
                  subtitle={t(`statusDetail.${statusWord(meeting.status)}`)}
                  rightAction={
                    maySend &&
                    ["waiting", "recording"].includes(meeting.status) && (
                      <Button size="sm" variant="tertiary" onClick={() => void callOff(meeting)}>
                        {t("cancelNotetaker")}
                      </Button>
                    )
                  }
                />
                <MeetingNotes meeting={meeting} mayMakeTasks={permissions.canManageTasks} />
                <MeetingTranscript lines={meeting.transcript} />
              </>
            )}
          </ListAndOpened>
        )}
      </LoadState>
      {open === "connections" && <MailboxConnectionsModal mode="notetaker" onClose={() => setOpen(undefined)} />}
      {open === "form" && <SendNotetakerDialog onClose={() => setOpen(undefined)} />}
      {question.dialog}
    </DashboardSectionShell>
  );
}

/**
 * Checks the link before anything is sent: one in which `meetingPlatform` finds no platform puts
 * an error on the field. The name may stay empty. The dialog is mounted only while open, so each
 * opening starts with blank fields.
 */
function SendNotetakerDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "meetings" });
  // The text for a bad link is kept among the reasons for failures.
  const { t: words } = useTranslation("eventManagement", { keyPrefix: "failures.reason" });
  const { add } = useCollection(meetingList);
  return (
    <FormDialog
      title={t("sendNotetaker")}
      submitLabel={t("send")}
      cancelLabel={t("cancel")}
      initialValues={{ meetingUrl: "", title: "" }}
      validate={({ meetingUrl }) => (meetingPlatform(meetingUrl.trim()) ? {} : { meetingUrl: words("meetingLink") })}
      onSubmit={async ({ meetingUrl, title }) => {
        // Trimmed again, since `validate` trims only for its own check and leaves the value as
        // typed. Both then judge the same text, so the platform is known by the time it is sent.
        const link = meetingUrl.trim();
        // The moment of sending stands in as the start time. Awaited, so that a failure skips the
        // notice below and goes on to the form.
        const sent = await add({
          meetingUrl: link,
          title: title.trim(),
          platform: meetingPlatform(link),
          startedAt: new Date().toISOString(),
        });
        // `||` lets an empty title give way to the link.
        notifySuccess(t("notetakerSent", { title: sent.title || link }));
      }}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("formExplainer")}</p>
      <TextField
        name="meetingUrl"
        type="url"
        label={t("linkLabel")}
        placeholder={t("linkPlaceholder")}
        required
        isFirst
      />
      <TextField name="title" label={t("nameLabel")} placeholder={t("namePlaceholder")} />
    </FormDialog>
  );
}
