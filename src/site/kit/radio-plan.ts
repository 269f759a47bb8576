/*
 * Describes the channels of an event's radio plan with their call signs, and sends the changes to
 * them. Channels are saved through the `radioChannels` collection, call signs through the writes
 * of `useRadioActions`. Call signs come nested in their channel, so those writes name the whole
 * `radio-plan` path to be refreshed.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { useWrite } from "@/kernel/form/useWrite";
import { collection, toServerBody } from "@/workspace/collection";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";

export const CallSign = record({
  id,
  callSign: text,
  personName: optional(text),
  role: optional(text),
  version: number,
});
export type CallSign = Infer<typeof CallSign>;

const RadioChannel = record({
  id,
  /** As it shows on the radio. */
  channelLabel: text,
  /** Who uses it. */
  name: text,
  departmentId: optional(id),
  notes: optional(text),
  callSigns: list(CallSign),
  version: number,
});
export type RadioChannel = Infer<typeof RadioChannel>;

export const radioChannels = collection({
  path: "radio-plan/channels",
  kind: "radio_channel",
  isAlwaysLive: true,
  of: RadioChannel,
  // Lists by hand what a save sends: a field added to `RadioChannel` isn't saved until it is added
  // here too. The nested call signs are left out, and notes of nothing but blanks become null.
  toBody: ({ channelLabel, name, departmentId, notes }) => ({
    channel_label: channelLabel.trim(),
    name: name.trim(),
    department_id: toServerId(departmentId),
    notes: notes?.trim() || null,
  }),
  label: "eventManagement:records.radioChannel",
  errors: "eventKit",
  refersTo: { department: ["departmentId"] },
  nameOf: ({ name }) => name,
});

type CallSignFields = Pick<CallSign, "callSign" | "personName" | "role">;

/**
 * A missing or blank person or role becomes an empty text and not a missing key, so that clearing
 * a field on an existing sign reaches the server.
 */
const trimmed = ({ callSign, personName, role }: CallSignFields) =>
  toServerBody({ callSign: callSign.trim(), personName: personName?.trim() ?? "", role: role?.trim() ?? "" });

/** The names by which people call each other on a channel. Channels are changed as `radioChannels`. */
export function useRadioActions(eventId: string) {
  const { errorMessage } = useLostPropertyLabels();
  const path = `event/${eventId}/radio-plan`;
  const shared = { refreshes: { path }, failure: errorMessage };
  return {
    addCallSign: useWrite({
      ...shared,
      write: ({ channelId, input }: { channelId: string; input: CallSignFields }, attempt) =>
        apiClient.post(`${path}/call-signs`, { ...trimmed(input), channel_id: Number(channelId) }, attempt),
    }),
    updateCallSign: useWrite({
      ...shared,
      // The texts come from `input` but the version from `sign`, so the caller has to put the
      // version the edit started from into `sign`.
      write: ({ sign, input }: { sign: CallSign; input: CallSignFields }, attempt) =>
        apiClient.patch(
          `${path}/call-signs/${sign.id}`,
          { ...trimmed(input), expected_version: sign.version },
          attempt,
        ),
    }),
    removeCallSign: useWrite({
      ...shared,
      // Goes by the id alone; unlike a change, it sends no version.
      write: (sign: CallSign, attempt) => apiClient.delete(`${path}/call-signs/${sign.id}`, attempt),
    }),
  };
}
