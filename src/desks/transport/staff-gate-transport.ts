import { field, id, list, oneOf, optional, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { digestOf } from "@/kit/values/digest";
import { deskClient, type DeskDoor } from "./desk-door";

export const GateScanResult = record({
  /** Any other word lets the person through, but none at all says nothing. */
  result: field((sent) => parse(oneOf("allowed", "refused", "overridden"), parse(id, sent))),
  /** Each reason why the person may not pass. */
  refusals: list(text),
  scan: record({ direction: optional(oneOf("out", "in")), personName: text, photoUrl: text }),
});
export type GateScanResult = Infer<typeof GateScanResult>;

interface GateScan {
  request_key: string;
  code: string;
  /** "0" for the site's entrance. */
  zone_id: string;
  direction: "in" | "out";
  override_reason?: string;
}

/** What a staff gate can do, whichever door it stands behind. */
export function staffGateTransport(door: DeskDoor) {
  const client = deskClient(door);
  return {
    canOverride: door.canOverride,
    /** Where this device keeps what is set at the gate. A link's path is a secret. */
    place: `staff-gate:${digestOf(door.path)}`,
    scan: async (scan: GateScan) => readAnswer(GateScanResult, await client.post("gate/scans", scan)),
  };
}
export type StaffGateTransport = ReturnType<typeof staffGateTransport>;
