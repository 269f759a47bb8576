/*
 * Draws the text box for an answer and, for a private reply only, a hint above it and a character
 * count below. The text comes from `useForm`, not from a prop, so the field belongs inside a form
 * that has a `text` value.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { PRIVATE_REPLY_MAX_CHARS, type ReplyMode } from "./replies";

interface ReplyFieldProps {
  mode: ReplyMode;
  label: string;
  placeholder: string;
  /** What to know of direct messages. */
  privateHint: string;
  rows?: number;
}

/** The `text` of an answer to a fan. A direct message shows how long it may be. */
export function ReplyField({ mode, label, placeholder, privateHint, rows }: ReplyFieldProps) {
  const { t } = useTranslation("socialActivity", { keyPrefix: "reply" });
  // Trimmed as in `canSendReply`, so that the count shown agrees with the check: " hello " counts
  // as 5.
  const used = useForm<{ text: string }>().values.text.trim().length;
  const isPrivate = mode === "privateReply";
  // The limit itself is still allowed: 1000 stays in the soft colour, 1001 turns red. Nothing here
  // cuts the text off.
  const max = PRIVATE_REPLY_MAX_CHARS;
  return (
    <>
      {isPrivate && (
        <Callout>
          <p>{privateHint}</p>
        </Callout>
      )}
      <TextAreaField name="text" aria-label={label} placeholder={placeholder} rows={rows} isFirst />
      {isPrivate && (
        <p className={cn("tw:text-xs", used > max ? "tw:text-danger" : "tw:text-ink-soft")}>
          {t("characterCount", { used, max })}
        </p>
      )}
    </>
  );
}
