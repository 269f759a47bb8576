import { departments } from "@/people/departments";
import { useCollection } from "@/workspace/useCollection";
import { useDocuments } from "../useDocuments";
import { stages } from "../stages";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import type { PackPart } from "./packs";

/** What a pack's parts refer to, and their names by it. */
export function useDocumentPackParts() {
  const { partLabel } = useDocumentPackLabels();
  const documents = useDocuments();
  const filed = documents.rows.filter(({ archived }) => !archived);
  // What is filed under money is the team's own.
  const files = filed.filter(({ module }) => module !== "finance");
  const owners = { department: useCollection(departments).rows, stage: useCollection(stages).rows };
  const ownersOf = ({ sheetScope }: Pick<PackPart, "sheetScope">) => owners[sheetScope as keyof typeof owners] ?? [];
  return {
    files,
    privateCount: filed.length - files.length,
    ownersOf,
    /** Its file has been deleted, archived or made private since. */
    isFileMissing: ({ kind, documentId }: PackPart) =>
      kind === "file" && !!documents.data && !files.some(({ id }) => id === documentId),
    nameOf: (part: PackPart) =>
      partLabel(part, {
        file: filed.find(({ id }) => id === part.documentId)?.name,
        scope: ownersOf(part).find(({ id }) => id === part.scopeId)?.name,
      }),
  };
}
