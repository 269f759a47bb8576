import { differenceInCalendarDays, isValid, parseISO } from "date-fns";
import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "../collection";

export const LICENCE_KINDS = [
  "liquor_license",
  "insurance_certificate",
  "food_handler_permit",
  "servsafe_certification",
  "business_license",
] as const;

const ComplianceDocument = record({
  id,
  /** Who holds it: "event", or the kind of the record that `entityId` names. */
  entityKind: textOr("event"),
  entityId: optional(text),
  documentKind: textOr(LICENCE_KINDS[0]),
  /** "PENDING" while none is known. */
  documentNumber: text,
  issuingAuthority: text,
  /** "GB" or "US-CA-LA". */
  jurisdiction: optional(text),
  issuedAt: optional(text),
  expiresAt: optional(text),
  daysUntilExpiry: optional(number),
  /** "verified", "expiring_soon", "pending_review" or "rejected". */
  status: textOr("pending_review"),
  verifiedAt: optional(text),
  notes: optional(text),
  rejectionReason: optional(text),
  createdAt: text,
  updatedAt: text,
  version: number,
});
/** A licence, permit or certificate that somebody at the event holds. */
export type ComplianceDocument = Infer<typeof ComplianceDocument>;

export const complianceDocuments = collection({
  path: "compliance-documents",
  kind: "compliance_document",
  of: ComplianceDocument,
  toBody: (licence) => ({
    entity_kind: licence.entityKind,
    entity_id: licence.entityId,
    document_kind: licence.documentKind,
    document_number: licence.documentNumber || "PENDING",
    issuing_authority: licence.issuingAuthority,
    jurisdiction: licence.jurisdiction || null,
    issued_at: licence.issuedAt || null,
    expires_at: licence.expiresAt || null,
    status: licence.status,
    notes: licence.notes || null,
    rejection_reason: licence.rejectionReason || null,
  }),
  label: "eventManagement:records.complianceDocument",
  nameOf: ({ documentNumber }) => documentNumber,
});

/** Below 0 once it has run out; null where it doesn't. */
export function daysLeft({ daysUntilExpiry, expiresAt }: ComplianceDocument, now = new Date()): number | null {
  const day = parseISO(expiresAt ?? "");
  return daysUntilExpiry ?? (isValid(day) ? differenceInCalendarDays(day, now) : null);
}
