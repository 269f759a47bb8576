/*
 * Shows how a send of a pack went, for the whole and for each recipient, and follows it while it
 * is still running. The modal polls the send and passes each fresh result to the body, which works
 * out progress and missed recipients from it on every render. From there the user can start a
 * stalled send again, send again to those who were missed, or stop a single recipient's link after
 * giving a reason.
 */
import { useState } from "react";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Callout } from "@/kit/status/Callout";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { SendingProgress, SendingResultsDialog } from "./SendingResultsDialog";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { isSending, missedCount, packSendQuery, type PackLink, type PackRecipient, type PackSend } from "./packs";
import { useDocumentPackMutations } from "./useDocumentPackMutations";

interface PackSendResultsModalProps {
  sendId: string;
  /**
   * Gets the refs of the recipients, not their names or addresses.
   */
  onSendAgain: (recipients: string[]) => void;
  onClose: () => void;
}

/** Hundreds of emails take their time. */
const PATIENCE = 15 * 60_000;

export function PackSendResultsModal({ sendId, onSendAgain, onClose }: PackSendResultsModalProps) {
  const { t } = useDocumentPackLabels();
  const { eventId } = useWorkspace();
  // isSending decides from the latest data whether polling goes on, and the limit of 900,000 ms, a
  // quarter of an hour, bounds it.
  const send = usePolledQuery(packSendQuery(eventId, sendId), { isBusy: isSending, limit: PATIENCE });
  return (
    <SendingResultsDialog of={send} title={t("results.title")} staleText={t("errors.loadTitle")} onClose={onClose}>
      {(data) => <PackSendResults send={data} onSendAgain={onSendAgain} />}
    </SendingResultsDialog>
  );
}

/**
 * Also the order of the badges. A badge shows only for a count above zero and below the total:
 * with 10 recipients, 8 sent and 2 failed give two badges, while 10 sent give none, as the
 * progress text says it already.
 */
const COUNTS = ["sent", "uncertain", "failed", "skipped", "waiting"] as const;

function PackSendResults({ send, onSendAgain }: { send: PackSend } & Pick<PackSendResultsModalProps, "onSendAgain">) {
  const { t, dateTimeLabel } = useDocumentPackLabels();
  const { startAgain, stopLink } = useDocumentPackMutations(useWorkspace().eventId);
  // Name and link are kept together because the dialog's title needs the one and stopLink the
  // other. Undefined means that the dialog is closed.
  const [stopped, setStopped] = useState<{ name: string; link: PackLink }>();
  const { counts, recipientCount: total } = send;
  // Done means dealt with, not delivered: failed, uncertain and skipped recipients count too. With
  // 10 in total, 3 waiting and 1 sending, done is 6.
  const done = total - counts.waiting - counts.sending;
  // Skipped recipients are left out, so they aren't offered for another attempt. This list gives
  // the button its number and its refs; whether the callout shows at all is up to missedCount.
  const missed = send.recipients.filter(({ status }) => status === "failed" || status === "uncertain");

  // A send that has not started shows a way to start it in place of the progress. One of kind
  // "link" has no progress to show. The offer to send again waits until sending is over, because
  // the list of missed recipients can still grow before that.
  return (
    <>
      {send.status === "not_started" ? (
        <Callout iconName="warning">
          {t("results.notStarted")}
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            isLoading={startAgain.isPending}
            onClick={() => startAgain.start(send)}
          >
            {t("results.startAgain")}
          </Button>
        </Callout>
      ) : (
        send.kind !== "link" && (
          <>
            <SendingProgress title={t("results.title")} done={done} total={total}>
              {isSending(send)
                ? t("results.sending", { done, total })
                : t("results.finished", { sent: counts.sent, total, when: dateTimeLabel(send.finishedAt) })}
            </SendingProgress>
            <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
              {COUNTS.filter((name) => counts[name] > 0 && counts[name] < total).map((name) => (
                <Badge
                  key={name}
                  size="small"
                  variant="silver"
                  text={t(`results.count.${name}`, { count: counts[name] })}
                />
              ))}
            </div>
          </>
        )
      )}
      {!isSending(send) && missedCount(send) > 0 && (
        <Callout iconName="warning">
          {t("results.missed", { count: missedCount(send) })}
          <Button size="sm" variant="tertiary" onClick={() => onSendAgain(missed.map(({ ref }) => ref))}>
            {t("results.sendAgain", { count: missed.length })}
          </Button>
        </Callout>
      )}
      <RecordList>
        {send.recipients.map((recipient) => (
          <RecipientRow
            key={recipient.ref}
            recipient={recipient}
            isShared={send.kind === "link"}
            onStop={(link) => setStopped({ name: recipient.name, link })}
          />
        ))}
      </RecordList>
      {stopped && (
        <ReasonDialog
          title={t("results.stopTitle", stopped)}
          body={t("results.stopBody")}
          confirmLabel={t("results.stop")}
          tone="danger"
          onConfirm={(reason) => stopLink({ ...stopped, reason })}
          onClose={() => setStopped(undefined)}
        />
      )}
    </>
  );
}

interface RecipientRowProps {
  recipient: PackRecipient;
  /** Their link was made to be shared: nothing was emailed. */
  isShared: boolean;
  /**
   * Called only for a link that is active.
   */
  onStop: (link: PackLink) => void;
}

function RecipientRow({ recipient: { name, status, reason, link }, isShared, onStop }: RecipientRowProps) {
  const { t, dateTimeLabel } = useDocumentPackLabels();
  // A recipient may have no link, and the empty object then leaves openedAt undefined.
  const { openedAt } = link ?? {};
  // Three cases: null is a link nobody has opened, a time is when it was opened, and undefined
  // gives no text.
  const opened =
    openedAt === null ? t("results.notOpened") : openedAt && t("results.opened", { when: dateTimeLabel(openedAt) });
  // A reason without a text of its own falls back to "reasons.other". Whether the link was opened
  // is told only if it was shared or its email was sent; for a failed email, "not opened" would
  // say nothing about the recipient.
  const notes = [
    reason && t([`reasons.${reason}`, "reasons.other"]),
    link && (isShared || status === "sent") && opened,
    link && t(`linkState.${link.state}`),
    link?.stopReason,
  ];
  // The stop button's label includes the name, since the same button in every row would otherwise
  // sound alike in a screen reader.
  return (
    <RecordRow title={name} notes={notes}>
      {!isShared && (
        <StatusBadge
          size="small"
          status={status}
          texts="eventDocumentPacks:status"
          exceptions={{ waiting: "silver" }}
        />
      )}
      {link?.state === "active" && (
        <Button
          size="xs"
          variant="tertiary"
          aria-label={labelled(t("results.stop"), name)}
          onClick={() => onStop(link)}
        >
          {t("results.stop")}
        </Button>
      )}
    </RecordRow>
  );
}
