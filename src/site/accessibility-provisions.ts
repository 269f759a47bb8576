/*
 * Describes how an accessibility provision is read from the API and registers the collection
 * through which the workspace loads such records.
 */
import { getI18n } from "react-i18next";
import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const AccessibilityProvision = record({
  id,
  kind: text,
  /** What it is for: the whole event, or the record that `entityId` names. */
  entityKind: textOr("event"),
  entityId: optional(text),
  status: textOr("planned"),
  providerName: optional(text),
  providerContactEmail: optional(text),
  costCents: optional(number),
  costCurrency: optional(text),
  attendeeRequestCount: optional(number),
  bookedAt: optional(text),
  notes: optional(text),
  version: number,
});
export type AccessibilityProvision = Infer<typeof AccessibilityProvision>;

export const accessibilityProvisions = collection({
  path: "accessibility-provisions",
  kind: "accessibility_provision",
  of: AccessibilityProvision,
  label: "eventManagement:records.accessibilityProvision",
  // A provision has no name field, so the translated word for its kind stands in. It is looked up
  // at each call, outside any component, where the translation hook could not be used.
  nameOf: ({ kind }) => getI18n().t(`eventManagement:lists.words.kind.${kind}`),
});
