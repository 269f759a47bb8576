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
  const files = documents.rows.filter(({ archived }) => !archived);
  const owners = { department: useCollection(departments).rows, stage: useCollection(stages).rows };
  const ownersOf = ({ sheetScope }: Pick<PackPart, "sheetScope">) => owners[sheetScope as keyof typeof owners] ?? [];
  const fileOf = ({ documentId }: PackPart) => files.find(({ id }) => id === documentId);
  return {
    files,
    ownersOf,
    /** Its file has been deleted or archived since. */
    isFileMissing: (part: PackPart) => part.kind === "file" && !!documents.data && !fileOf(part),
    nameOf: (part: PackPart) =>
      partLabel(part, {
        file: fileOf(part)?.name,
        scope: ownersOf(part).find(({ id }) => id === part.scopeId)?.name,
      }),
  };
}
