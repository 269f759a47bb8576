// The badges of people at work. Passes that buyers pay for are in the tickets area.
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { PassTypeAccess } from "@/tickets/pass-type-access";
import { collection } from "@/workspace/collection";

const texts = { errors: "eventAccreditation", nameOf: ({ name }: { name: string }) => name };

const Zone = record({ id, name: text, colour: textOr("blue"), version: number });
export type Zone = Infer<typeof Zone>;

export const zones = collection({
  path: "zones",
  kind: "zone",
  isAlwaysLive: true,
  of: Zone,
  label: "eventManagement:records.zone",
  ...texts,
});

const PassType = record({
  id,
  name: text,
  /** The wristband or badge that it stands for; passes name their type by it. */
  credentialId: optional(text),
  access: PassTypeAccess,
  version: number,
});
export type PassType = Infer<typeof PassType>;

export const passTypes = collection({
  path: "pass-types",
  kind: "pass_type",
  isAlwaysLive: true,
  of: PassType,
  toBody: ({ name, credentialId, access }) => ({ name, credential_id: toServerId(credentialId), access }),
  label: "eventManagement:records.passType",
  ...texts,
});

export const PassGroup = record({
  id,
  name: text,
  /** Whose people they are, where an outside organisation names them. */
  organisationId: optional(text),
  credentialId: optional(text),
  quota: optional(number),
  cutoffAt: optional(text),
  named: number,
  version: number,
});
export type PassGroup = Infer<typeof PassGroup>;

export const passGroups = collection({
  path: "pass-groups",
  kind: "pass_group",
  follows: ["pass"],
  isAlwaysLive: true,
  of: PassGroup,
  toBody: ({ name, organisationId, credentialId, quota, cutoffAt }) => ({
    name,
    organisation_id: toServerId(organisationId),
    credential_id: toServerId(credentialId),
    quota,
    cutoff_at: cutoffAt,
  }),
  label: "eventManagement:records.passGroup",
  ...texts,
});

export const PassRecord = record({
  id,
  /** "issued" once it has its code. */
  status: oneOf("waiting", "issued", "revoked", "declined"),
  /** As printed. */
  personName: text,
  /** What the person's own record says by now, where that is another name. */
  nameOnSource: optional(text),
  /** Where the person has a record of their own, which holds their details. */
  personKind: optional(text),
  personId: optional(text),
  email: optional(text),
  phone: optional(text),
  role: optional(text),
  organisation: optional(text),
  groupId: optional(text),
  credentialId: optional(text),
  /** Null for those of the pass's type. */
  zoneIds: optional(list(number)),
  validDates: optional(list(text)),
  parking: flag,
  vehiclePlate: optional(text),
  /** Null unless an approver has been asked. */
  approval: optional(record({ status: text })),
  /** It was named after its group's cut-off. */
  late: flag,
  arrivedAt: optional(text),
  photoUrl: optional(text),
  handedOverAt: optional(text),
  version: number,
});
export type PassRecord = Infer<typeof PassRecord>;

const written = (text: string | null): string | null => text?.trim() || null;

/** Only those who run the event may read them. */
export const passes = collection({
  path: "passes",
  kind: "pass",
  follows: ["crew", "volunteer", "advance"],
  isAlwaysLive: true,
  of: PassRecord,
  toBody: (pass) => ({
    ...(!pass.personKind && {
      person_name: pass.personName.trim(),
      email: written(pass.email),
      phone: written(pass.phone),
      credential_id: toServerId(pass.credentialId),
    }),
    role: written(pass.role),
    organisation: written(pass.organisation),
    group_id: toServerId(pass.groupId),
    zone_ids: pass.zoneIds,
    valid_dates: pass.validDates,
    parking: pass.parking,
    vehicle_plate: written(pass.vehiclePlate),
  }),
  refersTo: { pass_group: ["groupId"] },
  label: "eventManagement:records.pass",
  errors: "eventAccreditation",
  nameOf: ({ personName }) => personName,
});

/** Whether an approver still has to agree. */
export const waitsForApproval = ({ approval }: Pick<PassRecord, "approval">): boolean => approval?.status === "pending";

/** How it stands with a pass. One that was handed over is still issued. */
export const stateOfPass = ({ status, handedOverAt }: Pick<PassRecord, "status" | "handedOverAt">): string =>
  status === "issued" && handedOverAt ? "handed_over" : status;
