import { useMemo } from "react";
import { useDocumentFiling } from "@/workspace/document-filing";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { asSeenWith, documents as documentList, type ManagedDocument } from "./documents";

/** The event's documents as they are filed and as the user may see them, for `LoadState`, and the ways to change them. */
export function useDocuments() {
  const list = useCollection(documentList);
  const { filings, filed, replacementOf, fileDocument } = useDocumentFiling();
  const { canViewExtractedData, canViewFinance } = useWorkspace().permissions;
  const rows = useMemo(
    () => filed(list.rows).map((document) => asSeenWith({ canViewExtractedData, canViewFinance }, document)),
    // oxlint-disable-next-line react/exhaustive-deps -- `filed` reads the filings only
    [list.rows, filings.rows, canViewExtractedData, canViewFinance],
  );
  /** Once another has taken its place, that one. */
  const find = (id?: string | null): ManagedDocument | undefined =>
    id ? (rows.find((document) => document.id === id) ?? find(replacementOf(id))) : undefined;
  const slower = list.isError || !list.data ? list : filings;
  return {
    ...slower,
    data: list.data && filings.data && rows,
    rows,
    find,
    refetch: () => Promise.all([list.refetch(), filings.refetch()]),
    add: list.add,
    change: list.change,
    remove: list.remove,
    fileDocument,
  };
}
