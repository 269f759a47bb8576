import { parseUtc } from "@/kit/values/parse-utc";

interface ReadImport {
  id: string;
  createdAt: string;
  status: string;
  documents: readonly { filename: string }[];
  groups: readonly unknown[];
}

interface ReadDocument {
  id: string;
  name: string;
  uploadedAt: string;
  analysis?: { status: string } | null;
}

/** Something that Orin reads, or has just read. */
export interface OrinWorkItem {
  id: string;
  kind: "import" | "document";
  name: string;
  /** Of an import: the bookings that were found, or before that its files. */
  count?: number;
  state: "working" | "done" | "failed";
}

const RECENT_MS = 24 * 3_600_000;
const MOST_ITEMS = 5;

const IMPORT_AT_WORK = ["uploading", "processing"];
const ANALYSIS_AT_WORK = ["pending", "converting", "analyzing"];

const stateOf = (status: string, atWork: string[]) =>
  atWork.includes(status) ? "working" : status === "failed" ? "failed" : "done";

/** What Orin has had to read in the last day. A file that came with an import isn't named again. */
export function buildOrinWorkItems(
  imports: readonly ReadImport[],
  documents: readonly ReadDocument[],
  now = Date.now(),
): OrinWorkItem[] {
  const isRecent = (moment: string) => now - parseUtc(moment).getTime() <= RECENT_MS;
  const imported = new Set(imports.flatMap((each) => each.documents.map(({ filename }) => filename)));
  return [
    ...imports
      .filter(({ createdAt }) => isRecent(createdAt))
      .toSorted((one, other) => other.createdAt.localeCompare(one.createdAt))
      .map(({ id, status, documents: files, groups }): OrinWorkItem => {
        const state = stateOf(status, IMPORT_AT_WORK);
        const count = state === "done" ? groups.length : files.length;
        return { id: `import-${id}`, kind: "import", name: files[0]?.filename ?? "", count, state };
      }),
    ...documents
      .filter(({ name, uploadedAt }) => isRecent(uploadedAt) && !imported.has(name))
      .map(({ id, name, analysis }): OrinWorkItem => {
        const state = stateOf(analysis?.status ?? "pending", ANALYSIS_AT_WORK);
        return { id: `document-${id}`, kind: "document", name, state };
      }),
  ].slice(0, MOST_ITEMS);
}
