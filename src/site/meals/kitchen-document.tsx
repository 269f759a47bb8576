import type { CSSProperties, ReactElement } from "react";
import { labelled } from "@/kit/values/labelled";
import type { KitchenSummary } from "./kitchen-summary";

interface KitchenLabels {
  title: string;
  eventName: string;
  printedAt: string;
  day: string;
  expected: string;
  waiting: string;
  served: string;
  beyond: string;
  needs: string;
  noNeeds: string;
  group: string;
  allowance: string;
  noGroup: string;
  party: string;
  groupsOn: (day: string) => string;
  partyMeals: (count: number) => string;
  dayLabel: (day: string) => string;
  needLabel: (need: string) => string;
}

const CELL: CSSProperties = { border: "1px solid #999", padding: "4px 8px", textAlign: "left", verticalAlign: "top" };
const FIGURE: CSSProperties = { ...CELL, textAlign: "right", whiteSpace: "nowrap" };
const TABLE: CSSProperties = { width: "100%", borderCollapse: "collapse", marginBottom: 16 };
const HEADING: CSSProperties = { fontSize: 14, margin: "0 0 6px" };

/** What the kitchen needs on paper, as `PrintDialog` takes it. */
export function buildKitchenDocument(summary: KitchenSummary, labels: KitchenLabels): ReactElement {
  const { days, day, groups, partyNotes } = summary;
  const needsOf = (needs: Record<string, number>) =>
    Object.entries(needs)
      .map(([need, count]) => labelled(labels.needLabel(need), count))
      .join(", ") || labels.noNeeds;
  return (
    <main style={{ padding: "12mm", color: "#111", fontSize: 12, fontFamily: "Arial, Helvetica, sans-serif" }}>
      <h1 style={{ fontSize: 18, margin: "0 0 2px" }}>{labels.title}</h1>
      <p style={{ margin: "0 0 12px" }}>{`${labels.eventName} · ${labels.printedAt}`}</p>
      <table style={TABLE}>
        <thead>
          <tr>
            <th style={CELL}>{labels.day}</th>
            <th style={FIGURE}>{labels.expected}</th>
            <th style={CELL}>{labels.needs}</th>
            <th style={FIGURE}>{labels.waiting}</th>
            <th style={FIGURE}>{labels.served}</th>
            <th style={FIGURE}>{labels.beyond}</th>
          </tr>
        </thead>
        <tbody>
          {days.map((each) => (
            <tr key={each.day} style={{ breakInside: "avoid" }}>
              <td style={CELL}>{labels.dayLabel(each.day)}</td>
              <td style={FIGURE}>{each.expected}</td>
              <td style={CELL}>{needsOf(each.needs)}</td>
              <td style={FIGURE}>{each.waiting}</td>
              <td style={FIGURE}>{each.used}</td>
              <td style={FIGURE}>{each.overrides}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {groups.length > 0 && (
        <>
          <h2 style={HEADING}>{labels.groupsOn(labels.dayLabel(day))}</h2>
          <table style={TABLE}>
            <thead>
              <tr>
                <th style={CELL}>{labels.group}</th>
                <th style={FIGURE}>{labels.allowance}</th>
                <th style={FIGURE}>{labels.served}</th>
              </tr>
            </thead>
            <tbody>
              {groups.map(({ key, label, entitled, used }) => (
                <tr key={key} style={{ breakInside: "avoid" }}>
                  <td style={CELL}>{label ?? labels.noGroup}</td>
                  <td style={FIGURE}>{entitled}</td>
                  <td style={FIGURE}>{used}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </>
      )}
      {partyNotes.length > 0 && (
        <>
          <h2 style={HEADING}>{labels.party}</h2>
          <ul style={{ margin: 0, paddingLeft: 16 }}>
            {partyNotes.map(({ performer, note, meals }) => (
              <li key={performer}>{labelled(performer, `${note} (${labels.partyMeals(meals)})`)}</li>
            ))}
          </ul>
        </>
      )}
    </main>
  );
}
