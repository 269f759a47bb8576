/*
 * Renders the event's name as an input styled like a heading, with an edit button next to it. Each
 * change goes through cutText before it reaches the form, so the form holds the shortened name and
 * the input shows that value back.
 */
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { AutosizeInput } from "@/kit/inputs/AutosizeInput";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { cutText } from "@/kit/values/cut-text";
import { useEventFields } from "../../form/useEventFields";

const NAME_LIMIT = 65;

/** The event's name, typed where it stands as a title. */
export function EventNameField() {
  const { t } = useTranslation("events");
  // Only displayName is asked of the form, so the field doesn't depend on the wizard's other
  // values.
  const { values, updateField, errorOf } = useEventFields<{ displayName: string }>();
  // The input can be edited at any time; the button switches no mode, it just moves the focus here
  // through this ref.
  const input = useRef<HTMLInputElement>(null);
  return (
    <FormControl data-field-name="displayName" error={errorOf("displayName")}>
      <div className="tw:flex tw:items-center tw:gap-1 tw:md:-mt-2">
        <AutosizeInput
          ref={input}
          variant="ghost"
          autoComplete="off"
          aria-label={t("eventForm.eventName")}
          placeholder={t("wizard.basics.untitledEventPlaceholder")}
          minWidthWhenEmpty={190}
          maxWidth={640}
          wrapperClassName="tw:min-w-0"
          className="tw:px-0"
          inputClassName="tw:text-xl tw:font-semibold tw:tracking-tight tw:md:text-2xl"
          value={values.displayName}
          onChange={({ target }) => updateField("displayName", cutText(target.value, NAME_LIMIT))}
        />
        <Button
          variant="transparent"
          size="icon"
          className="tw:shrink-0"
          aria-label={t("wizard.basics.editEventNameAriaLabel")}
          startIcon={<Icon name="edit" />}
          onClick={() => input.current?.focus()}
        />
      </div>
    </FormControl>
  );
}
