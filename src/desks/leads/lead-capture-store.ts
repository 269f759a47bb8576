import { linkDoor } from "../transport/desk-door";
import { queueStore, type KeptRecord } from "../transport/queue-store";

/** What booth staff note about a visitor. What isn't there wasn't given. */
export interface LeadDetails {
  contact?: "declined";
  rating?: string;
  notes?: string;
}

/** A visitor's badge, as it was scanned. */
export interface LeadCapture extends LeadDetails {
  /** The capture's own, by which the server records it once. */
  capture_uuid: string;
  code: string;
  at?: string;
  /** The page's language, and the version of the question about contact that the visitor answered. */
  locale: string;
  question_version: number;
}

export interface LeadCaptureRecord extends LeadCapture, KeptRecord {
  at: string;
  state: "waiting" | "refused";
  /** Why the server didn't record it. */
  refusal?: string;
  /** The details that were sent with it, which may be recorded already: what differs by now is a change of the lead. */
  sent?: LeadDetails;
  /** The capture is recorded as this lead, and only its changed details still wait. */
  lead_id?: string;
}

/** A capture as it is kept on the phone, or the change of a lead that the server has. */
export type KeptCapture = LeadCapture & Pick<LeadCaptureRecord, "sent" | "lead_id">;

export const leadCaptureStore = queueStore<LeadCaptureRecord>("lead-captures", "capture_uuid");
export type LeadCaptureStore = typeof leadCaptureStore;

export const captureQueueOf = (token: string): string => linkDoor(token).worker;

export const detailsOf = ({ contact, rating, notes }: LeadDetails): LeadDetails => ({
  ...(contact && { contact }),
  ...(rating && { rating }),
  ...(notes && { notes }),
});

/** The same record with these details in place of its own. */
export function withDetails<Kept extends LeadDetails>(kept: Kept, details: LeadDetails) {
  const { contact: _contact, rating: _rating, notes: _notes, ...rest } = kept;
  return { ...rest, ...detailsOf(details) };
}

export const isAlike = (one: LeadDetails, other: LeadDetails = {}): boolean =>
  one.contact === other.contact && one.rating === other.rating && one.notes === other.notes;
