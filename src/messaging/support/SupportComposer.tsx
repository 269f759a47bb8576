/*
 * Lets the reader answer a support thread or add an internal note to it. The mode decides the
 * visibility that is sent, the labels and which draft the form keeps. Threads from social channels
 * are held to notes, with a hint and, where the reader may use it, a link to the social inbox. The
 * form supplies the values, and the length check and the submit button follow from them on each
 * render.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { cn } from "@/kit/cn";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Callout } from "@/kit/status/Callout";
import { sentenceGap } from "@/kit/values/sentences";
import { isSocialChannel, type SupportChannel } from "../support-thread";
import { SUPPORT_MESSAGE_MAX, type NoteInput } from "./support-service";

const EMPTY = { content: "", isKsrOnly: false };

interface Props {
  channel: SupportChannel;
  isKsStaff: boolean;
  socialReplyHref?: string;
  onSubmit: (input: NoteInput) => Promise<unknown>;
}

export function SupportComposer({ channel, isKsStaff, socialReplyHref, onSubmit }: Props) {
  const { t } = useTranslation("supportInbox", { keyPrefix: "composer" });
  // What the user picked, which is not always what applies: use mode below, since a social channel
  // overrides this.
  const [chosenMode, setMode] = useState<"reply" | "note">("reply");
  const isSocial = isSocialChannel(channel);
  // Derived on each render instead of being stored, so a change of channel takes effect at once
  // and the user's own pick is kept for channels that allow it.
  const mode = isSocial ? "note" : chosenMode;
  const isNote = mode === "note";
  // The audience is narrowed only if all three conditions hold. A staff note with the toggle on
  // goes out as "private" and "ksr_only". A reply goes out as "public" and "both" whatever the
  // toggle's value, because a public message hidden from the brand would make no sense.
  const send = ({ content, isKsrOnly }: typeof EMPTY) =>
    onSubmit({
      content: content.trim(),
      visibility: isNote ? "private" : "public",
      audience: isNote && isKsStaff && isKsrOnly ? "ksr_only" : "both",
    });

  return (
    <div data-support-inbox-composer>
      {/* Each mode has its own draft, or a note would come back as a reply. */}
      <Form initialValues={EMPTY} onSubmit={send} clearsOnSubmit draftName={mode} className="tw:gap-3">
        {({ values, isSubmitting }) => {
          // Counted after trimming, to match what send passes on: "  hi  " counts as 2, and spaces
          // alone as 0, which disables the button. The length is in UTF-16 units, so many emoji
          // count as two or more.
          const used = values.content.trim().length;
          // Text over the limit is not cut off. The count turns red and sending is disabled until
          // it is shortened, and exactly the maximum is still accepted.
          const isTooLong = used > SUPPORT_MESSAGE_MAX;
          return (
            <>
              {isSocial ? (
                <Callout role="status" iconName="info">
                  <p>
                    {t(socialReplyHref ? "socialReplyHint" : "socialReplyNoteOnlyHint")}
                    {sentenceGap()}
                    {socialReplyHref && (
                      <Link className="tw:link" to={socialReplyHref}>
                        {t("openInSocial")}
                      </Link>
                    )}
                  </p>
                </Callout>
              ) : (
                <SegmentedSwitch
                  size="small"
                  className="tw:self-start"
                  ariaLabel={t("modeLabel")}
                  options={[
                    { value: "reply", label: t("modeReply"), disabled: isSubmitting },
                    { value: "note", label: t("modeNote"), disabled: isSubmitting },
                  ]}
                  value={mode}
                  onChange={setMode}
                />
              )}
              <TextAreaField
                name="content"
                aria-label={t(`${mode}Label`)}
                placeholder={t(isNote && channel === "brand_support" ? "sharedNotePlaceholder" : `${mode}Placeholder`)}
                disabled={isSubmitting}
              />
              <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
                <span className={cn("tw:grow tw:text-xs", isTooLong ? "tw:text-danger" : "tw:text-ink-soft")}>
                  {t("characterCount", { used, max: SUPPORT_MESSAGE_MAX })}
                </span>
                {isKsStaff && isNote && <ToggleField name="isKsrOnly" label={t("ksrOnly")} />}
                <SubmitButton className="tw:ml-auto" disabled={!used || isTooLong}>
                  {t(isNote ? "addNote" : "send")}
                </SubmitButton>
              </div>
              <AskOnLeaving />
            </>
          );
        }}
      </Form>
    </div>
  );
}
