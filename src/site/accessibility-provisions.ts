import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection, toServerId } from "@/workspace/collection";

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
  toBody: (provision) => ({
    kind: provision.kind,
    entity_kind: provision.entityKind,
    entity_id: toServerId(provision.entityId),
    status: provision.status,
    provider_name: provision.providerName,
    provider_contact_email: provision.providerContactEmail,
    cost_cents: provision.costCents,
    cost_currency: provision.costCurrency,
    attendee_request_count: provision.attendeeRequestCount,
    booked_at: provision.bookedAt,
    notes: provision.notes,
  }),
  label: "eventManagement:records.accessibilityProvision",
  nameOf: ({ kind }) => kind,
});
