import type { ReactElement } from "react";
import { PaperPage, PaperPart, PaperTable } from "./paper";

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

/** A list of quantities under headings, as `PrintDialog` takes it: what to get ready, by day and by place. */
export function buildPrintableSheet(sheet: PrintableSheet): ReactElement {
  const { title, subtitle, quantityLabel, itemLabel, detailLabel, emptyLabel, groups } = sheet;
  const columns = [{ title: quantityLabel, width: "12%" }, { title: itemLabel, width: "44%" }, { title: detailLabel }];
  return (
    <PaperPage title={title} subtitle={subtitle}>
      {!groups.length && <p>{emptyLabel}</p>}
      {groups.map(({ heading, rows }, place) => (
        <PaperPart key={place} title={heading}>
          <PaperTable columns={columns} rows={rows.map(({ quantity, name, detail }) => [quantity, name, detail])} />
        </PaperPart>
      ))}
    </PaperPage>
  );
}
