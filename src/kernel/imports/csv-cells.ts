/**
 * The cells of a CSV text. A quote opens a quoted part only at the start of a cell, and what follows that part belongs to
 * the cell: a cell such as `"Big" Joe` takes no other rows with it.
 */
export function csvCells(text: string, delimiter: string): string[][] {
  const lines = text.replace(/^\uFEFF/, "").replaceAll(/\r\n?/g, "\n");
  const rows: string[][] = [];
  let cells: string[] = [];
  let cell = "";
  let isQuoted = false;
  for (let at = 0; at < lines.length; at++) {
    const letter = lines[at]!;
    if (isQuoted) {
      if (letter !== '"') cell += letter;
      else if (lines[at + 1] === '"') cell += lines[++at]!;
      else isQuoted = false;
    } else if (letter === '"' && !cell) isQuoted = true;
    else if (letter === delimiter || letter === "\n") {
      cells.push(cell);
      cell = "";
      if (letter === "\n") {
        rows.push(cells);
        cells = [];
      }
    } else cell += letter;
  }
  rows.push([...cells, cell]);
  // A spreadsheet that shows such a file in one column quotes the lines that were changed there as a whole.
  return rows.map((row) =>
    rows[0]!.length > 1 && row.length === 1 && row[0]!.includes(delimiter) ? csvCells(row[0]!, delimiter)[0]! : row,
  );
}

/** Whose marks a file's figures have: where semicolons part the cells, a comma is the decimal mark. */
export const figureLanguageOf = (delimiter: string): string | undefined =>
  delimiter === ";" ? "de" : delimiter === "," ? "en" : undefined;
