import { useMemo } from "react";
import { useDocumentFiling } from "@/workspace/document-filing";
import { useCollection } from "@/workspace/useCollection";
import { documents as documentList } from "./documents";

/** The event's documents as they are filed, for `LoadState`, and the ways to file them anew and to delete them. */
export function useDocuments() {
  const list = useCollection(documentList);
  const { filings, filed, fileDocument } = useDocumentFiling();
  const rows = useMemo(
    () => filed(list.rows),
    // oxlint-disable-next-line react/exhaustive-deps -- `filed` reads the filings only
    [list.rows, filings.rows],
  );
  const slower = list.isError || !list.data ? list : filings;
  return {
    ...slower,
    data: list.data && filings.data && rows,
    rows,
    refetch: () => Promise.all([list.refetch(), filings.refetch()]),
    add: list.add,
    change: list.change,
    remove: list.remove,
    fileDocument,
  };
}
