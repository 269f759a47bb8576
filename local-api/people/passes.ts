import type { World } from "../world.ts";
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import type { PersonRef } from "./person-ref.ts";
import { seedPasses, seedPassGroups, seedPassTypes, seedZones } from "./seed-passes.ts";

export const zoneFields = { name: "", colour: "blue" };

/** What the holders of a type may do. */
const access = {
  ticket_type_id: noNumber,
  zone_ids: [] as number[],
  valid_dates: [] as string[],
  valid_from_time: noText,
  valid_until_time: noText,
  includes_parking: false,
  meals_per_day: 0,
  prints_photo: false,
};
export const passTypeFields = { name: "", credential_id: noNumber, access };

/** Passes that are planned together, such as those which an outside organisation may name. */
export const passGroupFields = {
  name: "",
  organisation_id: noNumber,
  credential_id: noNumber,
  quota: noNumber,
  cutoff_at: noText,
};

export const passFields = {
  person_name: "",
  email: noText,
  phone: noText,
  role: noText,
  organisation: noText,
  group_id: noNumber,
  credential_id: noNumber,
  /** Null for those of the pass's type. */
  zone_ids: null as number[] | null,
  valid_dates: null as string[] | null,
  parking: false,
  vehicle_plate: noText,
};

/** What only the platform sets. */
export interface PassState {
  /** "waiting", "issued", "revoked" or "declined". */
  status: string;
  /** The person's own row; null where the pass is all there is of them. */
  person_kind: PersonRef["person_kind"] | null;
  person_id: number | null;
  /** Somebody of a travel party, as "<advance>/<person>": the pass was made from what is said there. */
  party_person: string | null;
  photo_url: string | null;
  qr_code: string | null;
  /** Null unless an approver has been asked. */
  approval: { status: string } | null;
  /** When it was last emailed. */
  sent_at: string | null;
  /** Why it was revoked or declined. */
  reason: string | null;
  handed_over_at: string | null;
  /** The hours of its type, once that was deleted. */
  valid_from_time: string | null;
  valid_until_time: string | null;
}
export const freshPass: PassState = {
  status: "waiting",
  person_kind: null,
  person_id: null,
  party_person: null,
  photo_url: null,
  qr_code: null,
  approval: null,
  sent_at: null,
  reason: null,
  handed_over_at: null,
  valid_from_time: null,
  valid_until_time: null,
};

export const zones = workspaceTable(zoneFields, seedZones);
export const passTypes = workspaceTable(passTypeFields, seedPassTypes);
export const passGroups = workspaceTable(passGroupFields, seedPassGroups);
export const passes = workspaceTable({ ...passFields, ...freshPass }, seedPasses);

export type PassRow = NonNullable<ReturnType<ReturnType<typeof passes>["find"]>>;

/** The passes of a group that have a name and still count. */
export const namedIn = (world: World, groupId: string): PassRow[] =>
  passes(world).all(({ group_id, status }) => group_id === Number(groupId) && !/^(revoked|declined)$/.test(status));
