/*
 * Renders the name inputs of the event form and keeps the short name in step with the name while
 * it is typed. Typed text is cut to the permitted length, the short name is worked out from it,
 * and both are stored in one update. On the partner domain the short name has no input, yet it is
 * still filled.
 */
import { useTranslation } from "react-i18next";
import { displayNameLength } from "@/kernel/events/event";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { cutText } from "@/kit/values/cut-text";
import { followName, offerShortName } from "./field-rules";
import { useIsVlDomain } from "./form-config";
import { useEventFields } from "./useEventFields";

interface NameValues {
  displayName: string;
  shortName: string;
  externalEventSource?: string;
}

/** The event's name, and the short name that follows it until the user chooses one. */
export function EventNameFields({ required = true }: { required?: boolean }) {
  const { t } = useTranslation("events");
  const isVlDomain = useIsVlDomain();
  const { values, updateField, updateFields } = useEventFields<NameValues>();

  // followName needs the values from before this change: it compares the short name with the
  // beginning of the old name, to tell whether the user chose another.
  function typeName(text: string) {
    const displayName = cutText(text, displayNameLength(values));
    updateFields({ displayName, shortName: followName(values, displayName) });
  }

  return (
    <FieldRow className={isVlDomain ? "tw:sm:grid-cols-1" : "tw:sm:grid-cols-[2fr_1fr]"}>
      <TextField
        name="displayName"
        id="eventDisplayName"
        label={t(isVlDomain ? "eventForm.eventTitle" : "eventForm.eventName")}
        required={required}
        onChange={typeName}
      />
      {!isVlDomain && (
        <TextField
          name="shortName"
          id="shortName"
          label={t("eventForm.shortName")}
          required={required}
          onChange={(text) => updateField("shortName", offerShortName(values.shortName, text))}
        />
      )}
    </FieldRow>
  );
}
