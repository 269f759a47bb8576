/*
 * Names the document behind a value and links to it in the documents section of the open event.
 * The link needs the document to be among the rows; until it is, or once it is gone, the same
 * words stand as plain text instead of leading nowhere.
 */
import { FileText } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { sectionAddress } from "@/workspace/sections";
import { useDocuments } from "../useDocuments";

/** The document that a value was read in, as the way to it. */
export function SourceLink({ documentId, name }: { documentId: string; name?: string | null }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "importedDetails" });
  const { id: eventId } = useOpenEvent();
  const document = useDocuments().rows.find(({ id }) => id === documentId);
  // The caller's name wins over the row's, and an empty one counts as none. With neither, the
  // words speak of an uploaded document.
  const known = name || document?.name;
  const words = known ? t("fromDocument", { name: known }) : t("fromUploadedDocument");
  return (
    <span className="tw:inline-flex tw:min-w-0 tw:items-center tw:gap-1 tw:text-sm tw:text-ink-soft">
      <FileText aria-hidden size={14} className="tw:shrink-0" />
      {document ? (
        <Link
          className="tw:truncate tw:hover:underline"
          to={sectionAddress(eventId, "documents", { document: documentId })}
        >
          {words}
        </Link>
      ) : (
        <span className="tw:truncate">{words}</span>
      )}
    </span>
  );
}
