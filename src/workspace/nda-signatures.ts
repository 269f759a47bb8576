import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "./collection";
import { taskDueState } from "./days";

const NdaSignature = record({
  id,
  personName: text,
  organisation: optional(text),
  email: optional(text),
  /** What may be known; the whole event, unless it names one item of the programme, which may be deleted by now. */
  programmingItemId: optional(text),
  signedOn: optional(text),
  /** The last day on which it holds. */
  expiresOn: optional(text),
  revokedAt: optional(text),
  notes: optional(text),
  version: number,
});
/** Somebody's word not to tell, which lets them know what others don't yet. */
export type NdaSignature = Infer<typeof NdaSignature>;

export const ndaSignatures = collection({
  path: "nda-signatures",
  kind: "nda_signature",
  of: NdaSignature,
  label: "eventManagement:records.ndaSignature",
  nameOf: ({ personName }) => personName,
});

export function ndaStateOf({ revokedAt, expiresOn }: NdaSignature): "active" | "expired" | "revoked" {
  if (revokedAt) return "revoked";
  return taskDueState({ dueDate: expiresOn, done: false }).state === "overdue" ? "expired" : "active";
}

/** The signatures that hold for an item of the programme, those for the whole event included. */
export const ndaAccessTo = (signatures: readonly NdaSignature[], itemId: string): NdaSignature[] =>
  signatures.filter(
    (signature) =>
      ndaStateOf(signature) === "active" && (!signature.programmingItemId || signature.programmingItemId === itemId),
  );
