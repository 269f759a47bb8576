/** The event that was started before its organiser had an account. */
export interface SetupDraft {
  status: string;
  /** Set once the draft has become an event. */
  event_id?: string | number | null;
  display_name: string;
  /** "YYYY-MM-DD" */
  start_date?: string | null;
  start_time?: string | null;
  venue_name?: string | null;
  city?: string | null;
}

export interface OrganiserSetup {
  /** Whom it was prepared for, masked. */
  email: string;
  brand_name: string;
  /** Somebody else is signed in. */
  is_other_account: boolean;
  draft: SetupDraft | null;
}

export const canMoveDraft = ({ status, event_id }: SetupDraft): boolean =>
  !event_id && ["open", "claimed"].includes(status);
