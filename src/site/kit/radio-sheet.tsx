/*
 * Lays the radio plan out on paper, with one part for each channel in the order given: its notes,
 * then a table of its call signs or a line saying there are none. It is a plain function without
 * hooks, so the caller hands in the translated labels.
 */
import type { ReactElement } from "react";
import { PaperPage, PaperPart, PaperTable } from "@/kit/print/paper";
import { PrintedLine } from "@/workspace/PrintedLine";
import type { RadioChannel } from "./radio-plan";

interface RadioSheetLabels {
  title: string;
  channel: string;
  /** Stands before a department's name. */
  for: string;
  callSign: string;
  person: string;
  role: string;
  /** Of a channel without call signs. */
  none: string;
}

/** The radio plan, as `PrintDialog` takes it. */
export function buildRadioSheet(
  channels: RadioChannel[],
  departments: { id: string; name: string }[],
  labels: RadioSheetLabels,
): ReactElement {
  // Gives an empty text for a channel without a department, so that the title doesn't end in a
  // stray dot. With the label "for" and a department "Security" it adds " · for Security".
  const departmentOf = ({ departmentId }: RadioChannel) =>
    departmentId ? ` · ${labels.for} ${departments.find(({ id }) => id === departmentId)?.name ?? ""}` : "";
  // Has to keep the order of the cells in `rows` below: call sign, person, role.
  const columns = [
    { title: labels.callSign, width: "33%" },
    { title: labels.person, width: "33%" },
    { title: labels.role },
  ];
  return (
    <PaperPage title={labels.title} subtitle={<PrintedLine />}>
      {channels.map((channel) => (
        <PaperPart
          key={channel.id}
          title={`${labels.channel} ${channel.channelLabel} · ${channel.name}${departmentOf(channel)}`}
        >
          {channel.notes && <p style={{ margin: 0 }}>{channel.notes}</p>}
          {channel.callSigns.length ? (
            <PaperTable
              columns={columns}
              rows={channel.callSigns.map(({ callSign, personName, role }) => [callSign, personName, role])}
            />
          ) : (
            <p style={{ margin: 0 }}>{labels.none}</p>
          )}
        </PaperPart>
      ))}
    </PaperPage>
  );
}
