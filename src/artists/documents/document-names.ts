import type { EmModule } from "@/workspace/modules";
import { isSameSubject, type Subject } from "@/workspace/subject";
import { inferDocumentKind, moduleOfKind } from "../document-kinds";

/** Where a document is or will be filed. */
interface Place {
  name: string;
  module?: EmModule;
  subject: Subject;
  archived?: boolean;
}

/** Orin files by what a document is, which its name mostly tells beforehand. */
export const expectedModule = ({ name, module }: Pick<Place, "name" | "module">): EmModule | undefined =>
  module ?? moduleOfKind(inferDocumentKind(name));

/** The document that has the same name in the same place. */
export function findDocumentConflict<Document extends Place>(
  documents: readonly Document[],
  { name, module, subject }: Place,
): Document | undefined {
  return documents.find(
    (document) =>
      !document.archived &&
      document.name === name &&
      document.module === module &&
      isSameSubject(document.subject, subject),
  );
}

/** "report.pdf" as "report (2).pdf", where that and the first are taken. */
export function freeDocumentName(documents: readonly Place[], wanted: Place): string {
  const [, base = "", ending = ""] = /^(.+?)(\.[^.]*)?$/s.exec(wanted.name) ?? [];
  for (let count = 0; ; count += 1) {
    const name = count ? `${base} (${count})${ending}` : wanted.name;
    if (!findDocumentConflict(documents, { ...wanted, name })) return name;
  }
}
