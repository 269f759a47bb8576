import type { CSSProperties, ReactElement } from "react";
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

const CELL: CSSProperties = { border: "1px solid #999", padding: "4px 8px", textAlign: "left" };
const SMALL = { fontSize: 12, margin: "4px 0" };

/** The radio plan, as `PrintDialog` takes it. */
export function buildRadioSheet(
  channels: RadioChannel[],
  departments: { id: string; name: string }[],
  labels: RadioSheetLabels,
): ReactElement {
  const departmentOf = ({ departmentId }: RadioChannel) =>
    departmentId && ` · ${labels.for} ${departments.find(({ id }) => id === departmentId)?.name ?? ""}`;
  return (
    <main style={{ padding: "12mm", color: "#000" }}>
      <h1 style={{ fontSize: 20, margin: "0 0 12px" }}>{labels.title}</h1>
      {channels.map((channel) => (
        <section key={channel.id} style={{ breakInside: "avoid", margin: "0 0 14px" }}>
          <h2 style={{ fontSize: 15, margin: "0 0 4px" }}>
            {labels.channel} {channel.channelLabel} · {channel.name}
            {departmentOf(channel)}
          </h2>
          {channel.notes && <p style={SMALL}>{channel.notes}</p>}
          {channel.callSigns.length ? (
            <table style={{ width: "100%", tableLayout: "fixed", fontSize: 12, borderCollapse: "collapse" }}>
              <thead>
                <tr>
                  <th style={CELL}>{labels.callSign}</th>
                  <th style={CELL}>{labels.person}</th>
                  <th style={CELL}>{labels.role}</th>
                </tr>
              </thead>
              <tbody>
                {channel.callSigns.map(({ id, callSign, personName, role }) => (
                  <tr key={id}>
                    <td style={CELL}>{callSign}</td>
                    <td style={CELL}>{personName}</td>
                    <td style={CELL}>{role}</td>
                  </tr>
                ))}
              </tbody>
            </table>
          ) : (
            <p style={SMALL}>{labels.none}</p>
          )}
        </section>
      ))}
    </main>
  );
}
