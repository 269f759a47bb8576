/*
 * Shows one email thread with its summary, suggested follow-ups, messages and attachments, and
 * lets those who may act correct it or reply. Corrections to status, classification and spam go
 * through the collection's change, with a notice once it succeeds. Follow-ups are turned into
 * tasks through useFollowUps, which also says which of them are tasks already or busy. A reply
 * takes one of two ways: in a live workspace it is posted to the server, otherwise the message is
 * appended to the thread itself. Marking a thread as spam takes away both the reply form and the
 * button for handling it.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { RecordList } from "@/kit/display/RecordList";
import { TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { inboxWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { describeEventManagementFailure } from "@/workspace/describe-failure";
import { emailThreads, ingestEmailAttachment, type EmEmailThread } from "@/workspace/conversations";
import { sectionAddress } from "@/workspace/sections";
import { SubjectChip } from "@/workspace/SubjectChip";
import { useCollection } from "@/workspace/useCollection";
import { useSubjectNames } from "@/workspace/useSubjectNames";
import { useWorkspace } from "@/workspace/useWorkspace";
import { FollowUpRow } from "./FollowUpRow";
import { HandlingBadge } from "./HandlingBadge";
import { useFollowUps } from "./useFollowUps";

/**
 * Splitting on any run of white space lets the list break over lines without empty entries. Each
 * word is both the stored value and the end of its translation key, and the order here is the
 * order of the options.
 */
const CLASSIFICATIONS = `booking artist_booking contract payment finance logistics hospitality catering production
  security vendor sponsorship marketing legal permits insurance general`.split(/\s+/);

interface EmailConversationProps {
  /**
   * Not copied into state here, so a correction shows once the caller passes the changed thread.
   */
  thread: EmEmailThread;
  /** Reply, say what it is about, and make tasks of it. */
  mayAct: boolean;
}

/** One conversation: what Orin makes of it, what was written, and a reply. */
export function EmailConversation({ thread, mayAct }: EmailConversationProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "inbox" });
  const { t: words } = useTranslation("eventManagement", { keyPrefix: "followUps" });
  const format = useFormat();
  const { change } = useCollection(emailThreads);
  const { nameOf } = useSubjectNames([thread.subject.type]);
  // Bound to this thread, so the rows below ask about an item alone.
  const followUps = useFollowUps("email_thread", thread);
  const { subjectLine, participants, classification, isSpam, handlingStatus, summary, subject, actionItems } = thread;
  // Only "handled" counts. A thread that was just answered is "replied", so its button still
  // offers to mark it handled, and one click moves it from "replied" to "handled".
  const isHandled = handlingStatus === "handled";

  // Saves some fields of the thread and shows the told text only after that succeeds. The promise
  // settles without an error even when the change is refused, which is why callers can drop it
  // with void.
  async function correct(values: Partial<EmEmailThread>, told: string): Promise<void> {
    // The user hears of a refusal already.
    await change(thread, values).then(
      () => notifySuccess(told),
      () => {},
    );
  }
  // A value without a translation is shown as it stands, so a classification that is not among
  // CLASSIFICATIONS still gets a readable label.
  const labelOf = (value: string) => t(`classification.${value}`, { defaultValue: value });
  // Null comes from clearing the select. It is saved as null and has its own notice, as there is
  // no label to name.
  const reclassify = (next: string | null) =>
    void correct(
      { classification: next },
      next ? t("reclassified", { classification: labelOf(next) }) : t("classificationCleared"),
    );

  // The select builds its value from the thread's own classification, not from the options, so a
  // value missing from the list is still displayed. Without mayAct the same label is plain text,
  // or nothing when there is no classification.
  return (
    <>
      <Card
        title={subjectLine || t("noSubject")}
        subtitle={participants.map(({ name, email }) => [name, email].filter(Boolean).join(", ")).join(" · ")}
        data-walkthrough={inboxWalkthrough.anchors.conversation}
        addition={<HandlingBadge thread={thread} />}
        rightAction={
          mayAct &&
          !isSpam && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              onClick={() =>
                void correct(
                  { handlingStatus: isHandled ? "open" : "handled" },
                  t(isHandled ? "reopened" : "markedHandled"),
                )
              }
            >
              {t(isHandled ? "reopen" : "markHandled")}
            </Button>
          )
        }
        contentClassName="tw:flex tw:flex-wrap tw:items-center tw:gap-3"
      >
        <SubjectChip subject={subject} name={nameOf(subject)} />
        {mayAct ? (
          <Select
            size="sm"
            isClearable
            className="tw:w-56"
            ariaLabel={t("about")}
            placeholder={t("about")}
            options={CLASSIFICATIONS.map((value) => ({ value, label: labelOf(value) }))}
            value={classification ? { value: classification, label: labelOf(classification) } : null}
            onChange={(option) => reclassify(option ? String(option.value) : null)}
          />
        ) : (
          classification && <span className="tw:text-sm tw:text-ink-soft">{labelOf(classification)}</span>
        )}
        {mayAct && (
          <Button
            size="sm"
            variant="tertiary"
            className="tw:md:ml-auto"
            data-confirms
            onClick={() => void correct({ isSpam: !isSpam }, t(isSpam ? "markedNotSpam" : "markedSpam"))}
          >
            {t(isSpam ? "notSpam" : "markSpam")}
          </Button>
        )}
      </Card>
      {summary && (
        <Card icon="intelligence" title={t("orinSummary")}>
          {summary}
        </Card>
      )}
      {actionItems.length > 0 && (
        <Card icon="check-rounded" title={t("followUps")}>
          <RecordList>
            {actionItems.map((item) => {
              // Renamed to dueDate because that is the field name makeTask is given below.
              const { id, title, description, suggestedDueDate: dueDate } = item;
              // A task made from an item takes over the thread's subject, so it concerns the same
              // thing as the conversation. Without mayAct no onAccept is passed, and the row only
              // informs.
              return (
                <FollowUpRow
                  key={id}
                  title={title}
                  description={description}
                  facts={[dueDate && words("due", { date: format.venueDay(dueDate, { fallback: dueDate }) })]}
                  isTask={followUps.isTask(item)}
                  isBusy={followUps.isBusy(item)}
                  onAccept={
                    mayAct ? () => followUps.makeTask(item, { title, description, dueDate, subject }) : undefined
                  }
                />
              );
            })}
          </RecordList>
        </Card>
      )}
      <Card icon="send" title={t("messages")} contentClassName="tw:flex tw:flex-col tw:divide-y tw:divide-line">
        {thread.messages.map((message) => (
          <article key={message.id} className="tw:py-3 tw:first:pt-0">
            <header className="tw:flex tw:flex-wrap tw:items-baseline tw:justify-between tw:gap-x-3">
              <span className="tw:font-medium">{message.fromName}</span>
              <time dateTime={message.sentAt} className="tw:text-sm tw:text-ink-soft">
                {format.moment(message.sentAt)}
              </time>
            </header>
            <p className="tw:mt-1 tw:mb-0 tw:wrap-anywhere tw:whitespace-pre-line">{message.body}</p>
            {message.attachments.map((attachment) => (
              <Attachment key={attachment.name} threadId={thread.id} messageId={message.id} attachment={attachment} />
            ))}
          </article>
        ))}
        {mayAct && !isSpam && <Reply thread={thread} />}
      </Card>
    </>
  );
}

interface AttachmentProps {
  threadId: string;
  /**
   * Needed with the thread's id and the file's name to add the attachment to the documents: the
   * three together say which file is meant.
   */
  messageId: string;
  /**
   * Taken from the thread's type by index, so it follows any change to the shape of messages
   * there.
   */
  attachment: EmEmailThread["messages"][number]["attachments"][number];
}

/** A file of an email. Those that Orin has read are among the documents. */
function Attachment({ threadId, messageId, attachment }: AttachmentProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "inbox" });
  const format = useFormat();
  const { eventId, isLive } = useWorkspace();
  const { name, size, ingestedDocumentId } = attachment;
  // With an ingestedDocumentId the name links to that document; without one it is plain text. The
  // button to add it appears only when there is no such document and the workspace is not live.
  return (
    <div className="tw:mt-2 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm">
      {ingestedDocumentId ? (
        <Link className="tw:link" to={sectionAddress(eventId, "documents", { document: ingestedDocumentId })}>
          {name}
        </Link>
      ) : (
        name
      )}
      <span className="tw:text-ink-soft">{format.bytes(size)}</span>
      {!isLive && !ingestedDocumentId && (
        <Button
          size="xs"
          variant="tertiary"
          onClick={() => void ingestEmailAttachment(eventId, threadId, messageId, name)}
        >
          {t("addToDocuments")}
        </Button>
      )}
    </div>
  );
}

/**
 * Rendered only for those who may act, and not for spam. Sending differs by workspace, but the
 * form and its notice are the same.
 */
function Reply({ thread }: { thread: EmEmailThread }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "inbox" });
  const { eventId, isLive } = useWorkspace();
  const { change } = useCollection(emailThreads);
  // Serves three uses: the start of the address a reply is posted to, what is refreshed after a
  // live reply, and the start of the draft's place.
  const path = `event/${eventId}/email-threads`;
  // Sent with a live reply and also shown as the placeholder, so the writer sees the subject
  // before sending.
  const subject = `${t("replyPrefix")} ${thread.subjectLine}`;

  const send = useWrite({
    isLetter: true,
    // The same words to the same thread give an equal pair; another body or another thread gives a
    // different one.
    once: ({ body }: { body: string }) => [thread.id, body],
    // Outside a live workspace nothing is posted here: the message joins the end of the thread,
    // with the attempt's key as its id. The same change clears the prepared draft and sets the
    // status to "replied", so the three can't drift apart. No refresh path is given in that case.
    async write({ body }, attempt) {
      if (isLive) return apiClient.post(`${path}/${thread.id}/reply`, { subject, body }, attempt);
      const message = { id: attempt.key, fromName: t("you"), sentAt: new Date().toISOString(), body, attachments: [] };
      return change(thread, { messages: [...thread.messages, message], draftReply: null, handlingStatus: "replied" });
    },
    refreshes: isLive ? { path } : undefined,
    success: t("replySent"),
    failure: (failure) => describeEventManagementFailure(failure),
  });
  // The field starts with the thread's draftReply, or empty when there is none. The draft's place
  // includes the thread's id, so text begun in one conversation does not turn up in another.
  return (
    <Form
      className="tw:pt-4"
      initialValues={{ body: thread.draftReply ?? "" }}
      draftPlace={`${path}/${thread.id}`}
      draftStays
      clearsOnSubmit
      onSubmit={send}
    >
      <TextAreaField name="body" label={t("replyByEmail")} placeholder={subject} required />
      <SubmitButton className="tw:self-start">{t("sendReply")}</SubmitButton>
    </Form>
  );
}
