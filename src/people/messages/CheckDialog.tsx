/*
 * Asks for a final confirmation before a message is sent or scheduled, and copes with an audience
 * that has changed since it was counted. Confirming hands the draft, the people on display and the
 * described audience to send, and a success calls onSent. A failure that carries a new count
 * replaces the people on display and leaves the dialog open, so the next confirmation goes out
 * with the new figures.
 */
import { useState } from "react";
import { conflictCopyOf, failureDetails } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { describeAudience } from "./audience";
import type { MessageDraft } from "./message-draft";
import { RecipientPreview, type ComposeOptions } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";
import type { SendMessage } from "./useSendMessage";

interface CheckDialogProps {
  draft: MessageDraft;
  /** The people as the form has last counted them. */
  preview: RecipientPreview;
  options: ComposeOptions;
  /**
   * Called to send, and read for isPending, which blocks closing and going back while a send is
   * running.
   */
  send: SendMessage;
  onSent: () => void;
  onBack: () => void;
}

/** The last look before a message goes out. Should its people have changed by then, it asks again. */
export function CheckDialog({ draft, preview, options, send, onSent, onBack }: CheckDialogProps) {
  const labels = useMessagingLabels();
  const { t, when, channelLabel } = labels;
  const { timezone } = useOpenEvent();
  // The preview prop only seeds this state. From then on it changes only when a failed send brings
  // a new count, so the figures on screen are the ones the next confirmation sends along.
  const [{ people, hasChanged }, setPeople] = useState({ people: preview, hasChanged: false });
  const { count, emailCount, smsCount } = people;
  const who = describeAudience(draft.audience, options, labels);
  // A draft that is marked for later but has no moment is worded here as one that goes out now.
  const isLater = draft.isLater && !!draft.scheduledFor;

  const confirm = () =>
    send({ draft, people, who }).then(onSent, (failure: unknown) => {
      // The new count can sit in the conflict copy or in the failure's details. The first of the
      // two that has a count key is taken.
      const now = [conflictCopyOf(failure), failureDetails(failure)].find((each) => "count" in readRecord(each));
      // Any other failure stays unclaimed and leaves the people as they were.
      if (!now) return;
      // Claimed only in this case, because the callout above the text then tells the user what
      // happened.
      claimFailure(failure);
      setPeople({ people: parse(RecipientPreview, now), hasChanged: true });
    });

  const values = {
    count,
    channels: draft.channels.map(channelLabel).join(t("compose.and")),
    when: when(draft.scheduledFor, timezone),
  };
  return (
    <BaseModal
      isOpen
      size="md"
      title={t("compose.confirmTitle")}
      onClose={() => send.isPending || onBack()}
      actions={
        <>
          <Button variant="tertiary" disabled={send.isPending} onClick={onBack}>
            {t("compose.back")}
          </Button>
          <Button data-confirms disabled={!count} isLoading={send.isPending} onClick={() => void confirm()}>
            {t(isLater ? "compose.scheduleConfirm" : "compose.sendConfirm", { count })}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        {hasChanged && (
          <Callout iconName="warning" role="alert">
            {t("compose.audienceChanged", { count })}
          </Callout>
        )}
        <p className="tw:font-medium">{t(isLater ? "compose.confirmScheduled" : "compose.confirmNow", values)}</p>
        {draft.channels.length > 1 && emailCount + smsCount > 0 && (
          <p>
            {sentences(t("compose.confirmEmail", { count: emailCount }), t("compose.confirmSms", { count: smsCount }))}
          </p>
        )}
        <p className="tw:wrap-anywhere">{t("compose.confirmWho", { who })}</p>
        <p className="tw:text-ink-soft">{t("compose.cannotUnsend")}</p>
      </div>
    </BaseModal>
  );
}
