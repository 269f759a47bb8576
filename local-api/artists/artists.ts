import type { Api } from "../api.ts";
import { versionsOf, whenChanged } from "../workspace/changes.ts";
import { addCollection, amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { seedArtists } from "./seed.ts";

const ACT_KINDS = ["artist", "filmmaker", "speaker", "special_guest"];

/** Whether a task, a document or an email is about this act, by whichever of its kinds it names it. */
export const isAboutAct = (kind: string): boolean => ACT_KINDS.includes(kind);

interface Requirement {
  quantity: number;
  item: string;
}

export const artistFields = {
  display_name: "",
  /** "artist", "filmmaker", "speaker" or "special_guest". */
  participant_kind: "artist",
  performance_type: noText,
  performance_date: noText,
  venue_name: noText,
  capacity: noNumber,
  /** "21:30 - 23:00" */
  set_time: noText,
  set_duration_minutes: noNumber,
  fee_amount_cents: 0,
  fee_currency: noText,
  deposit_amount_cents: 0,
  deposit_due_date: noText,
  balance_amount_cents: 0,
  balance_due_date: noText,
  travel_party_size: noNumber,
  accommodation_requirements: noText,
  flight_requirements: noText,
  ground_transport_requirements: noText,
  accommodation_id: noNumber,
  custom_accommodation: noText,
  self_arranged_accommodation: false,
  check_in_date: noText,
  check_out_date: noText,
  technical_requirements: [] as Requirement[],
  hospitality_rider: [] as Requirement[],
  catering_requirements: [] as Requirement[],
  guest_list_count: noNumber,
  billing_target: noText,
  special_conditions: noText,
  /** By the part of the work: "not_started", "in_progress" or "done". */
  module_status: {} as Record<string, string>,
  primary_contact_name: noText,
  primary_contact_email: noText,
  primary_contact_phone: noText,
};

export const artists = workspaceTable(artistFields, seedArtists);

export type ArtistRow = WorkspaceRow & typeof artistFields;

/** Of a fee that is lowered or waived, no more than the fee is left as the deposit. */
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  const fee = after?.fee_amount_cents ?? 0;
  if (before && after && fee < before.fee_amount_cents && fee < after.deposit_amount_cents)
    amend(world, "talent_booking", after, { deposit_amount_cents: fee }, user);
});

/** Two acts can have one name, and then have different contacts. */
export const isOneContact = (...emails: (string | null)[]): boolean =>
  new Set(emails.flatMap((email) => email?.toLowerCase() || [])).size < 2;

/** Whether an act that was taken off has been booked again by this booking, which then has what was agreed with it. */
export function isBookedAgain(world: World, gone: ArtistRow, act: ArtistRow): boolean {
  if (act.display_name !== gone.display_name) return false;
  const removedAt = versionsOf(world, "talent_booking", gone).at(-1)!.at;
  const asMade = (versionsOf(world, "talent_booking", act)[0]?.record as ArtistRow | undefined) ?? act;
  return act.created_at >= removedAt && isOneContact(gone.primary_contact_email, asMade.primary_contact_email);
}

/** The balance: what the deposit leaves of the fee. An advance can be more than what is guaranteed. */
export const restOf = (fee: number, deposit: number): number => Math.max(fee - deposit, 0);

export const balanceOf = (act: ArtistRow) => restOf(act.fee_amount_cents, act.deposit_amount_cents);

/** Where the balance was what the deposit leaves of the fee, it stays so when only these change. */
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  const balance = before?.balance_amount_cents;
  if (!after || !balance || balance !== balanceOf(before) || balance !== after.balance_amount_cents) return;
  const rest = balanceOf(after);
  if (rest !== balance) amend(world, "talent_booking", after, { balance_amount_cents: rest }, user);
});

export function addArtistRoutes(api: Api): void {
  addCollection(api, {
    path: "talent-bookings",
    kind: "talent_booking",
    section: "artists",
    table: artists,
    fields: artistFields,
    refersTo: { accommodation: ["accommodation_id", "check_in_date", "check_out_date"] },
    check: ({ display_name }) => ({ display_name: !display_name.trim() && "Required" }),
  });
}
