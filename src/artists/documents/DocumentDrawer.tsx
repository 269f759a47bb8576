/*
 * Shows one document in a side panel: its state, summary, extracted facts, text and filing
 * details, with buttons to preview, edit and download. The document comes in as a prop, while the
 * facts are looked up by its id in their own collection. Where the document is about a booking,
 * the requirements among those facts can be turned into list items. These carry the document's id
 * as their source, and that mark later tells the panel that they have been added.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { fileAddress } from "@/kernel/api/file-address";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Part } from "@/kit/layout/Part";
import { extractedDataPoints, type ExtractedDataPoint } from "@/workspace/field-records";
import { moduleItems } from "@/workspace/module-items";
import { RecordPeople } from "@/workspace/RecordPeople";
import { bookingIdOf } from "@/workspace/subject";
import { SubjectChip } from "@/workspace/SubjectChip";
import { useCollection } from "@/workspace/useCollection";
import { useSubjectNames } from "@/workspace/useSubjectNames";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ManagedDocument } from "../documents";
import { requirementsFromDataPoints } from "./requirement-items";
import { DocumentAnalysisBadge } from "./DocumentAnalysisBadge";
import { DocumentSourceChip } from "./DocumentSourceChip";
import { EditDocumentDialog } from "./EditDocumentDialog";
import { formatExtractedFact } from "./extracted-facts";
import { ReviewFlagsPanel } from "./ReviewFlagsPanel";
import { RichTextBlocks } from "./RichTextBlocks";
import { StaffAnalysisDetails } from "./StaffAnalysisDetails";
import type { useDocumentActions } from "./useDocumentActions";
import { useDocumentWords } from "./useDocumentWords";

interface DocumentDrawerProps {
  document: ManagedDocument;
  /**
   * The hook is run by the caller and its result passed in; here it is imported only as a type.
   */
  actions: ReturnType<typeof useDocumentActions>;
  onClose: () => void;
}

/** A document, and what Orin has read in it. */
export function DocumentDrawer({ document, actions, onClose }: DocumentDrawerProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  const { moduleLabel } = useDocumentWords();
  const { permissions } = useWorkspace();
  const { nameOf } = useSubjectNames([document.subject.type]);
  const [isEditing, setEditing] = useState(false);
  const { id, name, subject, analysis } = document;
  // Without an address the preview button is left out, as for a role from which asSeenWith
  // withholds it.
  const preview = fileAddress(document.previewUrl);
  // The summary and text need no check of their own, because asSeenWith empties them for a role
  // that may not read them. The facts come from another collection, so their permission is checked
  // here. The preview opens with noopener, which gives the new page no handle on this window.
  return (
    <Drawer
      open
      isBodyTabStop
      title={name}
      panelClassName="tw:w-[620px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        <>
          {preview && (
            <Button variant="tertiary" onClick={() => window.open(preview, "_blank", "noopener,noreferrer")}>
              {t("preview")}
            </Button>
          )}
          {permissions.canArchiveDocuments && (
            <Button variant="tertiary" onClick={() => setEditing(true)}>
              {t("edit")}
            </Button>
          )}
          {actions.canDownload(document) && <Button onClick={() => actions.download(document)}>{t("download")}</Button>}
        </>
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <DocumentAnalysisBadge analysis={analysis} />
        <DocumentSourceChip document={document} />
      </div>
      {analysis.summary && <p className="tw:wrap-anywhere">{analysis.summary}</p>}
      {analysis.status === "failed" && <p className="tw:text-ink-soft">{t("failedHint")}</p>}
      {permissions.canViewExtractedData && <ReadFacts document={document} />}
      {analysis.markdownContent && (
        <CollapsibleSection title={t("content")} defaultOpen={false}>
          <RichTextBlocks content={analysis.markdownContent} />
        </CollapsibleSection>
      )}
      <DefinitionList>
        <DefinitionItem label={t("subject")}>
          <SubjectChip subject={subject} name={nameOf(subject)} />
        </DefinitionItem>
        <DefinitionItem label={t("module")}>{moduleLabel(document.module)}</DefinitionItem>
        <DefinitionItem label={t("size")}>{format.bytes(document.size)}</DefinitionItem>
        <DefinitionItem label={t("added")}>{format.moment(document.uploadedAt)}</DefinitionItem>
      </DefinitionList>
      <StaffAnalysisDetails analysis={analysis} />
      <RecordPeople kind="document" id={id} label={name} version={document.version} />
      {isEditing && <EditDocumentDialog document={document} onClose={() => setEditing(false)} />}
    </Drawer>
  );
}

/**
 * Kept as a component of its own so that its hooks run only when the role may see extracted data.
 * It renders nothing for a document without points.
 */
function ReadFacts({ document: { id, subject } }: { document: ManagedDocument }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  const points = useCollection(extractedDataPoints).rows.filter(({ documentId }) => documentId === id);
  // Risk flags are taken out first and get their own panel. They are neither listed among the
  // facts nor passed on as possible items. Each point lands in exactly one of the two lists.
  const flags = points.filter(({ entityType }) => entityType === "risk_flag");
  const facts = points.filter(({ entityType }) => entityType !== "risk_flag");
  // A type of fact without its own translation is labelled as "other". The button for items needs
  // a subject with a booking, so a document about the event as a whole shows its facts without it.
  return (
    <>
      {flags.length > 0 && <ReviewFlagsPanel flags={flags} />}
      {facts.length > 0 && (
        <Part title={t("facts")}>
          <RecordList>
            {facts.map((fact) => (
              <RecordRow key={fact.id} title={formatExtractedFact(fact, format.number)}>
                {t([`factTypes.${fact.entityType}`, "factTypes.other"])}
              </RecordRow>
            ))}
          </RecordList>
          {bookingIdOf(subject) && <AddItems documentId={id} subject={subject} points={facts} />}
        </Part>
      )}
    </>
  );
}

interface AddItemsProps {
  documentId: string;
  subject: ManagedDocument["subject"];
  /**
   * Only the facts, without the risk flags.
   */
  points: readonly ExtractedDataPoint[];
}

/** What an act's rider asks for goes to the lists of those who provide it, once. */
function AddItems({ documentId, subject, points }: AddItemsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { canManage } = useWorkspace();
  const items = useCollection(moduleItems);
  // Worked out anew on each render from the points, with the document's id put on each item as its
  // source.
  const needed = requirementsFromDataPoints(points, subject, documentId);
  // One item that names this document as its source is enough to count as added, whoever added it.
  // The note then takes the place of the button.
  const isAdded = items.rows.some(({ sourceDocumentId }) => sourceDocumentId === documentId);
  // Waits for the list of items. Before it has loaded, isAdded can't be relied on, and the button
  // could offer to add the same items a second time.
  if (!canManage || !needed.length || !items.data) return null;
  if (isAdded) return <p className="tw:mt-2 tw:text-sm tw:text-ink-soft">{t("itemsAdded")}</p>;
  return (
    <Button
      size="sm"
      variant="tertiary"
      className="tw:mt-2"
      data-confirms
      onClick={() => {
        // All items are sent at once, not one after another. The notice appears only if every one
        // succeeds. Promise.all rejects at the first failure, but the others still run on and
        // aren't undone. The empty handler keeps that rejection from going unhandled.
        const added = needed.map((item) => items.add(item));
        void Promise.all(added).then(
          () => notifySuccess(t("itemsAddedToast", { count: needed.length })),
          () => {},
        );
      }}
    >
      {t("addItems", { count: needed.length })}
    </Button>
  );
}
