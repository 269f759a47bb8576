/*
 * Provides the text inputs of a message, the buttons that insert placeholders, a meter for the
 * length of a text, and a note on placeholders that stay blank for some recipients. The chosen
 * channels decide which inputs exist. MessageFields remembers the input that was focused last, and
 * a placeholder button writes to it if its channel is still on. The inputs and BlankNote name a
 * placeholder through the same label function, so a button and a warning use the same words.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { TextAreaField } from "@/kit/form/fields";
import type { FormHandle } from "@/kit/form/useForm";
import { TextField } from "@/kit/form/TextField";
import { typeOn } from "@/kit/inputs/type-on";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { countSms, withTag } from "@/messaging/sms-count";
import { placeholdersFor, usedPlaceholders, type MessageDraft } from "./message-draft";
import type { ComposeOptions, RecipientPreview } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

/**
 * Returns a function that words a placeholder for a given draft. The draft is needed because
 * "answer" is named after the question chosen in the audience.
 */
function usePlaceholderLabel(options: ComposeOptions) {
  const { t } = useMessagingLabels();
  return (name: string, { audience: { forms } }: MessageDraft): string => {
    // With no form chosen, or one that isn't among the options, the list is empty and no question
    // is found.
    const questions = options.forms.find(({ id }) => id === forms?.formId)?.questions ?? [];
    const question = questions.find((each) => each.name === forms?.question)?.label;
    // With the question "Shirt size" the label is the translated text for "answer" with that
    // question filled in. Without a question the bare tag {answer} is shown, as the translation
    // would have a gap.
    return name === "answer" && !question ? "{answer}" : t(`placeholders.${name}`, { question });
  };
}

interface MessageFieldsProps {
  form: FormHandle<MessageDraft>;
  options: ComposeOptions;
  /** Who gets a text. */
  recipients: number;
}

/**
 * These are at once keys of the draft and names of the inputs, which the placeholder buttons rely
 * on.
 */
type TextName = "subject" | "body" | "sms";

/** Refuses what a ready-made message leaves in square brackets for its sender to fill in. */
function useBlankCheck() {
  const { t, format } = useMessagingLabels();
  // All the ready-made messages as one string, so a bracketed piece can be looked up in the whole
  // set at once.
  const templates = JSON.stringify(t("templates", { returnObjects: true }));
  return (text: string) => {
    // Only brackets that occur in a ready-made message count. If "[gate]" does and "[see map]"
    // doesn't, a text with both is refused for "[gate]" alone. The Set names a repeated blank
    // once, and a text without brackets gives an empty set.
    const blanks = new Set(text.match(/\[[^\]]+\]/g)?.filter((blank) => templates.includes(blank)));
    // False means there is nothing to object to; otherwise the result is the message to show.
    return blanks.size > 0 && t("compose.fillIn", { blanks: format.and([...blanks]) });
  };
}

/** The message as each of its channels carries it, with what can be said of each person. */
export function MessageFields({ form, options, recipients }: MessageFieldsProps) {
  const { t } = useMessagingLabels();
  const labelOf = usePlaceholderLabel(options);
  const check = useBlankCheck();
  const { values } = form;
  const [hasEmail, hasText] = [values.channels.includes("email"), values.channels.includes("sms")];
  // Starts at the body, so a placeholder has somewhere to go before any input has been focused.
  const [last, setLast] = useState<TextName>("body");
  // The last input may have gone with its channel. If "subject" was last and email is switched
  // off, the tag goes to "sms"; if "sms" was last and texts are switched off, it goes to "body".
  const target = (last === "sms" ? hasText : hasEmail) ? last : hasEmail ? "body" : "sms";
  // Has to come after the hooks, which must run in the same order on each render.
  if (!hasEmail && !hasText) return null;
  return (
    <>
      {hasEmail && (
        <>
          <TextField
            name="subject"
            label={t("compose.subject")}
            required
            check={check}
            onFocus={() => setLast("subject")}
          />
          <TextAreaField
            name="body"
            label={t("compose.body")}
            rows={7}
            required
            check={check}
            onFocus={() => setLast("body")}
          />
        </>
      )}
      {hasText && (
        <div className="tw:flex tw:flex-col tw:gap-1">
          <TextAreaField
            name="sms"
            label={t("compose.sms")}
            rows={3}
            maxLength={options.smsMaxLength}
            required
            check={check}
            onFocus={() => setLast("sms")}
          />
          <SmsMeter text={values.sms} max={options.smsMaxLength} recipients={recipients} />
        </div>
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5">
        <span className="tw:text-sm tw:text-ink-soft">{t("compose.placeholders")}</span>
        {placeholdersFor(values).map((name) => (
          <Button
            key={name}
            size="sm"
            variant="tertiary"
            onClick={({ currentTarget }) => {
              // Puts the name in braces, so the placeholder "answer" is written as {answer}.
              form.set(target, withTag(values[target], `{${name}}`));
              // Finds the input by its name in the surrounding DOM form, so the name props above
              // must match TextName. The button has to stay inside a form, since its form property
              // is null elsewhere.
              typeOn(currentTarget.form!.elements.namedItem(target) as HTMLTextAreaElement);
            }}
          >
            {labelOf(name, values)}
          </Button>
        ))}
      </div>
    </>
  );
}

/** How long a text is, and how many it makes. */
function SmsMeter({ text, max, recipients }: { text: string; max: number; recipients: number }) {
  const { t } = useMessagingLabels();
  // The total multiplies segments by recipients: a text of 2 segments to 40 people makes 80. It is
  // left out while the text is empty or nobody is to get it.
  const { characters, segments, unicodeCharacter } = countSms(text);
  return (
    <p className="tw:flex tw:flex-wrap tw:gap-x-4 tw:text-sm tw:text-ink-soft">
      <span>{t("compose.smsMeter", { characters, max, count: segments })}</span>
      {recipients > 0 && text && <span>{t("compose.smsTotal", { count: segments * recipients })}</span>}
      {unicodeCharacter && <span>{t("compose.smsUnicode")}</span>}
    </p>
  );
}

interface BlankNoteProps {
  draft: MessageDraft;
  options: ComposeOptions;
  preview: RecipientPreview;
}

/** Warns of what the message says of each person, but can't say of some. */
export function BlankNote({ draft, options, preview }: BlankNoteProps) {
  const { t } = useMessagingLabels();
  const labelOf = usePlaceholderLabel(options);
  // Looks only at placeholders that the draft uses, so an unused one with poor coverage raises no
  // warning.
  const notes = usedPlaceholders(draft).flatMap((name) => {
    // With 50 people, of whom 47 have a value, 3 would see a blank. A name that is absent from
    // mergeCoverage counts as covering nobody, which gives 50.
    const count = preview.count - (preview.mergeCoverage[name] ?? 0);
    return count > 0 ? t("compose.blankFor", { count, placeholder: labelOf(name, draft) }) : [];
  });
  // The notes are joined into one callout. With none, the result is false, which React renders as
  // nothing.
  return notes.length > 0 && <Callout>{sentences(...notes)}</Callout>;
}
