import { useMutation } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage } from "@/kernel/api/failures";
import { notifySuccess } from "@/kernel/store/notices";
import { FormControl } from "@/kit/form/FormControl";
import { FormDialog } from "@/kit/form/FormDialog";
import { Input } from "@/kit/inputs/Input";
import { Select } from "@/kit/select/Select";
import { Textarea } from "@/kit/inputs/Textarea";
import { useConfirm } from "@/kit/dialogs/useConfirm";

const TEST = "SendTest";
const AUDIENCES = ["All", "CheckedIn", "NotCheckedIn", "WaitingList", "TeamMembers", TEST];

export function EventMessagingDialog({
  isOpen,
  onClose,
  event,
}: {
  isOpen: boolean;
  onClose: () => void;
  event: Event;
}) {
  const { t } = useTranslation("events", { keyPrefix: "emailTicketHolders" });
  const { t: common } = useTranslation();
  const id = useId();
  const { confirm, dialog } = useConfirm();
  const [wasTried, setWasTried] = useState(false);
  const [message, setMessage] = useState({
    audience: "All",
    subject: t("defaultSubject", { eventName: event.displayName }),
    body: "",
  });
  const isTest = message.audience === TEST;
  const audiences = AUDIENCES.map((value) => ({ value, label: t(`audience${value}`) }));

  const sending = useMutation({
    mutationFn: () => apiClient.post(`events/${event.id}/messages`, message),
    onSuccess() {
      notifySuccess(t(isTest ? "testSent" : "sent"));
      if (!isTest) onClose();
    },
  });

  async function submit() {
    setWasTried(true);
    if (!message.subject.trim() || !message.body.trim()) return;
    const question = {
      title: common("areYouSure"),
      message: t("confirmMessageToTicketHolders"),
      confirmLabel: t("sendEmail"),
    };
    if (isTest || (await confirm(question))) sending.mutate();
  }
  const missing = (text: string) => wasTried && !text.trim() && t("errorRequired");

  return (
    <FormDialog
      isOpen={isOpen}
      onClose={onClose}
      title={common("quickActions.modalTitleWithName", { title: t("sendEmail"), name: event.displayName })}
      submitLabel={t("sendEmail")}
      isSubmitting={sending.isPending}
      failure={sending.error && failureMessage(sending.error)}
      onSubmit={submit}
    >
      <FormControl label={t("labelAudience")} htmlFor={`${id}-audience`}>
        <Select
          id={`${id}-audience`}
          options={audiences}
          value={audiences.find(({ value }) => value === message.audience)}
          onChange={(option) => option && setMessage({ ...message, audience: option.value })}
        />
      </FormControl>
      <FormControl required label={t("labelSubject")} htmlFor={`${id}-subject`} error={missing(message.subject)}>
        <Input
          id={`${id}-subject`}
          value={message.subject}
          onChange={({ target }) => setMessage({ ...message, subject: target.value })}
        />
      </FormControl>
      <FormControl required label={t("labelMessage")} htmlFor={`${id}-body`} error={missing(message.body)}>
        <Textarea
          id={`${id}-body`}
          data-autofocus
          autoResize
          rows={7}
          value={message.body}
          onChange={({ target }) => setMessage({ ...message, body: target.value })}
        />
      </FormControl>
      {dialog}
    </FormDialog>
  );
}
