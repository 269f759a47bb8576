import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { conflictCopyOf, failureCode } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { describeAudience } from "./audience";
import { toMessageBody, type MessageDraft } from "./message-draft";
import { messagesPath, RecipientPreview, type ComposeOptions } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

interface CheckDialogProps {
  draft: MessageDraft;
  /** The people as the form has last counted them. */
  preview: RecipientPreview;
  options: ComposeOptions;
  onSent: () => void;
  onBack: () => void;
}

/** The last look before a message goes out. Should its people have changed by then, it asks again. */
export function CheckDialog({ draft, preview, options, onSent, onBack }: CheckDialogProps) {
  const { t, when, channelLabel, errorMessage } = useMessagingLabels();
  const { id: eventId, timezone } = useOpenEvent();
  const [{ people, hasChanged }, setPeople] = useState({ people: preview, hasChanged: false });
  const { count, emailCount, smsCount } = people;
  const who = describeAudience(draft.audience, options, t);
  const path = messagesPath(eventId);
  const isLater = draft.isLater && !!draft.scheduledFor;

  const send = useWrite({
    write: (seen: RecipientPreview, attempt) =>
      apiClient.post(
        path,
        { ...toMessageBody(draft), audience_label: who, audience_mark: seen.audienceMark ?? undefined },
        attempt,
      ),
    refreshes: { path },
    failure: errorMessage,
    success: t(isLater ? "compose.scheduledToast" : "compose.sentToast", { count }),
    onSuccess: onSent,
  });

  const confirm = () =>
    send(people).catch((failure: unknown) => {
      if (failureCode(failure) !== "audience_changed") return;
      claimFailure(failure);
      setPeople({ people: parse(RecipientPreview, conflictCopyOf(failure)), hasChanged: true });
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
        <p className="tw:m-0 tw:font-medium">
          {t(isLater ? "compose.confirmScheduled" : "compose.confirmNow", values)}
        </p>
        {draft.channels.length > 1 && (
          <p className="tw:m-0">
            {t("compose.confirmEmail", { count: emailCount })} {t("compose.confirmSms", { count: smsCount })}
          </p>
        )}
        <p className="tw:m-0 tw:wrap-anywhere">{t("compose.confirmWho", { who })}</p>
        <p className="tw:m-0 tw:text-ink-soft">{t("compose.cannotUnsend")}</p>
      </div>
    </BaseModal>
  );
}
