/*
 * Edits the reply inside a form that a parent provides, and reports upwards whether anything is
 * being typed. One trimmed length decides between quick replies and the counter, enables sending
 * and drives the typing signal. A closed window replaces the whole box with a notice.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { SubmitButton } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import type { Infer } from "@/kernel/api/record";
import type { WindowState } from "./inbox";

/**
 * Inclusive and counted after trimming: 1000 characters can be sent, 1001 can't.
 */
const MESSAGE_MAX = 1000;
/**
 * Parts of translation keys: each name needs a `label` for its button and a `text` to put in the
 * box.
 */
const QUICK_REPLIES = ["thanks", "checking", "details"] as const;

interface ReplyBoxProps {
  fan: string;
  account: string;
  /**
   * While this is undefined the box is shown; only an explicit `isOpen: false` closes it.
   */
  window: Infer<typeof WindowState> | undefined;
  onTyping: (isTyping: boolean) => void;
}

/** The `text` of an answer to the fan, for as long as the network passes one on. */
export function ReplyBox({ fan, account, window, onTyping }: ReplyBoxProps) {
  const { t } = useTranslation("socialInbox");
  const format = useFormat();
  const { values, set, isDirty, isSubmitting } = useForm<{ text: string }>();
  const used = values.text.trim().length;
  const isTyping = used > 0;
  // Runs when the box goes from empty to filled or back, not at each keystroke. The cleanup
  // reports `false` on unmount, so nobody is left shown as typing. `onTyping` needs a stable
  // identity, or each render would report `false` and then the current value again.
  useEffect(() => {
    onTyping(isTyping);
    return () => onTyping(false);
  }, [isTyping, onTyping]);

  // This return has to stay below the hooks, because React needs them called in the same order on
  // each render.
  if (window?.isOpen === false)
    return (
      <Callout iconName="warning">
        <p>
          <strong>{t("threadWindowClosed")}</strong> {t("window.closed", { fan })}
        </p>
      </Callout>
    );
  const isTooLong = used > MESSAGE_MAX;
  return (
    <>
      <p className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-3 tw:text-xs tw:text-ink-soft">
        <span>{account && t("replyTarget", { fan, account })}</span>
        {window?.closesAt && <span>{t("window.openUntil", { time: format.moment(window.closesAt) })}</span>}
      </p>
      <TextAreaField
        name="text"
        aria-label={t("composer.label")}
        placeholder={t("composer.placeholder")}
        disabled={isSubmitting}
      />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        {!isTyping &&
          QUICK_REPLIES.map((name) => (
            <Button key={name} variant="tertiary" size="xs" onClick={() => set("text", t(`quickReplies.${name}.text`))}>
              {t(`quickReplies.${name}.label`)}
            </Button>
          ))}
        {isTyping && (
          <span className={cn("tw:text-xs", isTooLong ? "tw:text-danger" : "tw:text-ink-soft")}>
            {t("composer.characterCount", { used, max: MESSAGE_MAX })}
          </span>
        )}
        <SubmitButton className="tw:ml-auto" disabled={!used || isTooLong}>
          {t("composer.send")}
        </SubmitButton>
      </div>
      {isDirty && <RouteLeavingGuard recordParams={["thread_id"]} routerWillLeave={() => isSubmitting} />}
    </>
  );
}
