/*
 * Shows the form in which one feed item is answered, with wording that depends on the kind of
 * reply. The form holds the text, `canSendReply` decides whether it may be sent, and the caller
 * receives it trimmed. Sending and closing are the caller's work: this component never hides
 * itself.
 */
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { canSendReply, type ReplyMode } from "../comments/replies";
import { ReplyField } from "../comments/ReplyField";

interface ActivityReplyComposerProps {
  mode: ReplyMode;
  /** Tells the kept texts of several open composers apart. */
  name: string;
  /**
   * The promise is handed on to the form, so that it can follow the sending to its end or failure.
   */
  onSubmit: (text: string) => Promise<unknown>;
  onCancel: () => void;
}

/**
 * A new reply mode needs a title here, or the lookup by `mode` no longer compiles.
 */
const TITLES = { reply: "replyTitle", privateReply: "privateTitle", mentionReply: "mentionTitle" } as const;

/**
 * The draft's name joins mode and item, so a public and a private answer to the same comment keep
 * separate texts.
 */
export function ActivityReplyComposer({ mode, name, onSubmit, onCancel }: ActivityReplyComposerProps) {
  const { t } = useTranslation("socialActivity", { keyPrefix: "reply" });
  const { t: common } = useTranslation();
  return (
    <Form
      initialValues={{ text: "" }}
      draftName={`${mode} ${name}`}
      onSubmit={({ text }) => onSubmit(text.trim())}
      className="tw:gap-2"
    >
      {({ values, isSubmitting }) => (
        <>
          <ReplyField
            mode={mode}
            label={t(TITLES[mode])}
            placeholder={t("placeholder")}
            privateHint={t("privateHint")}
            rows={3}
          />
          <div className="tw:flex tw:justify-end tw:gap-2">
            <Button variant="tertiary" size="sm" disabled={isSubmitting} onClick={onCancel}>
              {common("cancel")}
            </Button>
            <SubmitButton size="sm" disabled={!canSendReply(mode, values.text)}>
              {t(mode === "privateReply" ? "sendPrivate" : "sendReply")}
            </SubmitButton>
          </div>
        </>
      )}
    </Form>
  );
}
