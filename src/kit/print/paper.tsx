/*
 * Building blocks for printed pages: a page holds parts, and a part can hold a table. Their looks
 * are inline styles, so they come out right in a document that has none of the application's
 * stylesheets.
 */
import type { CSSProperties, ReactNode } from "react";

interface PaperPageProps {
  title: string;
  subtitle?: ReactNode;
  children: ReactNode;
}

/** A printed page, or as many as it takes, for `PrintDialog`; the next one begins on new paper. */
export const PaperPage = ({ title, subtitle, children }: PaperPageProps) => (
  <main style={{ padding: "12mm", color: "#000", fontSize: 12, breakAfter: "page" }}>
    <h1 style={{ fontSize: 20, margin: 0 }}>{title}</h1>
    {subtitle && <p style={{ margin: "4px 0 0" }}>{subtitle}</p>}
    {children}
  </main>
);

/**
 * Kept on one sheet with its heading where it fits; a part longer than a sheet still breaks.
 */
export const PaperPart = ({ title, children }: { title: string; children: ReactNode }) => (
  <section style={{ breakInside: "avoid", marginTop: 16 }}>
    <h2 style={{ fontSize: 15, margin: "0 0 4px" }}>{title}</h2>
    {children}
  </section>
);

interface PaperColumn {
  title?: string;
  width?: string;
  /**
   * Aligned right and kept on one line, for numbers that are compared down the column.
   */
  isFigure?: boolean;
}

interface PaperTableProps {
  columns: PaperColumn[];
  /**
   * Cells belong to columns by their index.
   */
  rows: ReactNode[][];
}

/**
 * One titled column is enough for a head row; columns without a title then get an empty head cell.
 */
export function PaperTable({ columns, rows }: PaperTableProps) {
  // The default serves rows longer than `columns`: with three columns, a fourth cell finds none
  // and is drawn left-aligned without a width.
  const cell = ({ width, isFigure }: PaperColumn = {}): CSSProperties => ({
    border: "1px solid #999",
    padding: "4px 8px",
    verticalAlign: "top",
    width,
    ...(isFigure ? { textAlign: "right", whiteSpace: "nowrap" } : { textAlign: "left" }),
  });
  return (
    <table style={{ width: "100%", borderCollapse: "collapse", marginTop: 8 }}>
      {columns.some(({ title }) => title) && (
        <thead>
          <tr>
            {columns.map((column, place) => (
              <th key={place} style={cell(column)}>
                {column.title}
              </th>
            ))}
          </tr>
        </thead>
      )}
      <tbody>
        {rows.map((row, place) => (
          <tr key={place} style={{ breakInside: "avoid" }}>
            {row.map((content, at) => (
              <td key={at} style={cell(columns[at])}>
                {content}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
