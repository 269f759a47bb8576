import type { CSSProperties, ReactElement } from "react";

interface PrintableSheet {
  title: string;
  subtitle?: string;
  /** The headings of the three columns. */
  quantityLabel: string;
  itemLabel: string;
  detailLabel: string;
  /** Said where there are no groups. */
  emptyLabel: string;
  groups: { heading: string; rows: { quantity: number; name: string; detail?: string }[] }[];
}

const CELL: CSSProperties = { border: "1px solid #999", padding: "4px 8px", textAlign: "left" };
const SMALL = { fontSize: 12, margin: "0 0 12px" };

/** A list of quantities under headings, as `PrintDialog` takes it: what to get ready, by day and by place. */
export function buildPrintableSheet(sheet: PrintableSheet): ReactElement {
  const { title, subtitle, quantityLabel, itemLabel, detailLabel, emptyLabel, groups } = sheet;
  return (
    <main style={{ padding: "12mm", color: "#000" }}>
      <h1 style={{ fontSize: 20, margin: "0 0 4px" }}>{title}</h1>
      {subtitle && <p style={SMALL}>{subtitle}</p>}
      {!groups.length && <p style={SMALL}>{emptyLabel}</p>}
      {groups.map(({ heading, rows }, place) => (
        <section key={place} style={{ breakInside: "avoid", margin: "14px 0 0" }}>
          <h2 style={{ fontSize: 15, margin: "0 0 4px" }}>{heading}</h2>
          <table style={{ width: "100%", fontSize: 12, borderCollapse: "collapse" }}>
            <thead>
              <tr>
                <th style={{ ...CELL, width: "12%" }}>{quantityLabel}</th>
                <th style={CELL}>{itemLabel}</th>
                <th style={CELL}>{detailLabel}</th>
              </tr>
            </thead>
            <tbody>
              {rows.map(({ quantity, name, detail }, row) => (
                <tr key={row}>
                  <td style={CELL}>{quantity}</td>
                  <td style={CELL}>{name}</td>
                  <td style={CELL}>{detail}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </section>
      ))}
    </main>
  );
}
