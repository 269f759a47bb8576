/*
 * Keeps an event's radio plan as two collections, the channels and the call signs used on them. A
 * call sign points to its channel by number; the channel's answer includes its signs, and removing
 * a channel removes them as well. Both collections have an upper limit.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import {
  addCollection,
  amend,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import { seedCallSigns, seedRadioChannels } from "../seed-kit.ts";

export const radioChannelFields = { channel_label: "", name: "", department_id: noNumber, notes: noText };
export const callSignFields = { channel_id: 0, call_sign: "", person_name: noText, role: noText };

const channels = workspaceTable(radioChannelFields, seedRadioChannels);
const callSigns = workspaceTable(callSignFields, seedCallSigns);
type ChannelRow = WorkspaceRow & typeof radioChannelFields;
type CallSignRow = WorkspaceRow & typeof callSignFields;

const MOST = { channels: 50, callSigns: 500 };
const isFull = (code: string) => new Refusal(409, "The radio plan is full", { code });

/** Who uses which channel, and by what name. */
export function addRadioPlanRoutes(api: Api): void {
  const { world } = api;
  // Rows have their id as text while channel_id is a number, hence the conversion.
  const signsOf = ({ id }: { id: string }) => callSigns(world).all(({ channel_id }) => channel_id === Number(id));

  addCollection<ChannelRow>(api, {
    path: "radio-plan/channels",
    kind: "radio_channel",
    table: channels,
    fields: radioChannelFields,
    refersTo: { department: ["department_id"] },
    reasons: { channel_label: "channel_required", name: "channel_name_required" },
    arrange: (rows) => rows,
    also: (_, channel) => ({
      call_signs: signsOf(channel).map(({ eventId: _event, ...sign }) => ({ ...sign, id: Number(sign.id) })),
    }),
    check({ channel_label, name }, { others, before }) {
      // Counts against new rows only, so a full plan can still be edited. With 50 others present,
      // the next channel is refused.
      if (!before && others.length >= MOST.channels) throw isFull("too_many_channels");
      return { channel_label: !channel_label.trim() && "Required", name: !name.trim() && "Required" };
    },
    // Signs left behind would point to a channel that is gone, and the check below would refuse
    // any later edit of them.
    onRemove: (channel) => signsOf(channel).forEach(({ id }) => callSigns(world).remove(id)),
  });

  addCollection<CallSignRow>(api, {
    path: "radio-plan/call-signs",
    kind: "call_sign",
    table: callSigns,
    fields: callSignFields,
    reasons: { call_sign: "call_sign_required", channel_id: "unknown_channel" },
    check({ call_sign, channel_id, eventId }, { others, before }) {
      if (!before && others.length >= MOST.callSigns) throw isFull("too_many_call_signs");
      // A channel that doesn't exist has no eventId, so it is refused just like one from another
      // event.
      return {
        call_sign: !call_sign.trim() && "Required",
        channel_id: channels(world).find(channel_id)?.eventId !== eventId && "Must be in this plan",
      };
    },
    onWritten({ before, after }, { user }) {
      // A channel shows its signs, so it is amended without changes of its own when one of them is
      // written. After a removal there is no `after`, and `before` names the channel.
      const channel = channels(world).find((after ?? before)!.channel_id);
      if (channel) amend<ChannelRow>(world, "radio_channel", channel, {}, user);
    },
  });
}
