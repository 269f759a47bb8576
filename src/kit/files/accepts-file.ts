/** Types ("image/png", "image/*") and endings (".csv"), as a list or separated by commas. */
export type Accept = string | readonly string[];

/** The browser's own check ends at its file dialog: a dropped file may be anything. */
export function acceptsFile(file: Pick<File, "name" | "type">, accept: Accept = []): boolean {
  const patterns = String(accept)
    .toLowerCase()
    .split(/[,\s]+/)
    .filter(Boolean);
  const name = file.name.toLowerCase();
  const matches = (pattern: string) => {
    if (pattern.startsWith(".")) return name.endsWith(pattern);
    if (pattern.endsWith("/*")) return file.type.startsWith(pattern.slice(0, -1));
    // Systems disagree on the type of some files, CSV and ZIP among them.
    return file.type === pattern || name.endsWith(`.${pattern.split("/")[1]}`);
  };
  return patterns.length === 0 || patterns.some(matches);
}
