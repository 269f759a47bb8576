/*
 * Renders a textarea inside a form field, along with buttons that insert placeholders, an optional
 * drafting button and a character count. Typing and inserting both go through the field's own
 * setter, whereas a drafted text arrives later through a callback and is put into the form under
 * the field's name, with an undo offered. The count turns red above the limit but doesn't block
 * typing, so refusing a long text is left to the check that the caller passes.
 */
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { useReadyText } from "@/kernel/form/useReadyText";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Field, type FieldProps } from "@/kit/form/Field";
import { Icon } from "@/kit/icons/Icon";
import { Textarea } from "@/kit/inputs/Textarea";
import { typeOn } from "@/kit/inputs/type-on";
import { LONGEST_MESSAGE, type MessageVariable } from "./flow-describe";

interface MessageTemplateFieldProps extends FieldProps<string> {
  placeholder?: string;
  /**
   * Each name serves twice: in braces within the text, and as the key of its button's label in the
   * catalogue.
   */
  variables: readonly MessageVariable[];
  /** Has the assistant write the message. */
  onDraft?: (write: (text: string) => void) => void;
  /**
   * While true, the textarea and the variable buttons are disabled and the undo is hidden, so the
   * text can't be edited here before the draft lands.
   */
  isDrafting?: boolean;
}

/** A message to a fan, with buttons for what differs from fan to fan. Its words stand in the `socialWorkflows` catalogue. */
export function MessageTemplateField(props: MessageTemplateFieldProps) {
  const { placeholder, variables, onDraft, isDrafting = false, ...frame } = props;
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder.message" });
  const { put, undo } = useReadyText<Record<string, string>>();
  const area = useRef<HTMLTextAreaElement>(null);
  // Turns true at the first focus and stays so after blur, because pressing a variable button
  // takes the focus away while the selection still counts.
  const hasCaret = useRef(false);

  // Puts the variable in place of the selection, or at the end if the textarea was never focused.
  // With "Hi !" and the caret at 3, first_name gives "Hi {first_name}!" and the caret position 3 +
  // 12 = 15.
  function insert(name: string, text: string, set: (text: string) => void): void {
    const { selectionStart: from, selectionEnd: to } = area.current!;
    const [start, end] = hasCaret.current ? [from, to] : [text.length, text.length];
    const variable = `{${name}}`;
    set(text.slice(0, start) + variable + text.slice(end));
    typeOn(area.current, start + variable.length);
  }

  return (
    <Field<string> {...frame}>
      {({ id, value = "", set, leave }) => (
        <>
          <Textarea
            ref={area}
            id={id}
            rows={3}
            value={value}
            placeholder={placeholder}
            disabled={isDrafting}
            onFocus={() => void (hasCaret.current = true)}
            onChange={({ target }) => set(target.value)}
            onBlur={leave}
          />
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5">
            <span className="tw:text-sm tw:text-ink-soft">{t("variablesLabel")}</span>
            {variables.map((name) => (
              <Button
                key={name}
                variant="tertiary"
                size="xs"
                disabled={isDrafting}
                onClick={() => insert(name, value, set)}
              >
                {t(`variables.${name}`)}
              </Button>
            ))}
            {onDraft && (
              <Button
                variant="ghost"
                size="xs"
                startIcon={<Icon name="intelligence" size={14} />}
                isLoading={isDrafting}
                onClick={() => onDraft((text) => put({ [frame.name]: text }))}
              >
                {t("draftForMe")}
              </Button>
            )}
            {!isDrafting && undo}
            <span
              className={cn(
                "tw:ml-auto tw:text-sm tw:text-ink-soft tw:tabular-nums",
                value.length > LONGEST_MESSAGE && "tw:text-danger",
              )}
            >
              {t("characterCount", { count: value.length, max: LONGEST_MESSAGE })}
            </span>
          </div>
        </>
      )}
    </Field>
  );
}
