/*
 * Lists the documents of a volunteer with their status and, for those with canOpen, the buttons to
 * download and to judge them. Both actions come from useVolunteerProgrammeActions, and the dialog
 * that checkDocument brings along has to be rendered here for its question to appear.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import type { VolunteerDocument } from "./volunteering";

interface VolunteerDocumentsProps {
  eventId: string;
  /**
   * A row is titled by the document's own title, else by the label of its kind, else by the label
   * for "other". Without canOpen the rows still show title, filename and status; only the buttons
   * go.
   */
  documents: VolunteerDocument[];
  /** Only owners and admins may. */
  canOpen: boolean;
}

/** What a volunteer has handed in. */
export function VolunteerDocuments({ eventId, documents, canOpen }: VolunteerDocumentsProps) {
  const { t } = useVolunteeringLabels();
  // One checkDocument serves all rows, so while one check is pending the accept and reject buttons
  // of every row are disabled. They exist only while a document is "received"; downloading instead
  // depends on there being a filename.
  const { checkDocument, downloadDocument } = useVolunteerProgrammeActions(eventId);
  return (
    <Part title={t("detail.documents")}>
      {!documents.length && <p>{t("detail.noDocuments")}</p>}
      <RecordList>
        {documents.map((document) => (
          <RecordRow
            key={document.id}
            title={document.title || t(`detail.documentKinds.${document.kind}`, t("detail.documentKinds.other"))}
            notes={document.filename}
          >
            <StatusBadge status={document.status} texts="eventVolunteering:detail.documentStatus" />
            {canOpen && document.filename && (
              <Button size="sm" variant="tertiary" onClick={() => downloadDocument.start(document)}>
                {t("detail.download")}
              </Button>
            )}
            {canOpen &&
              document.status === "received" &&
              (["accept", "reject"] as const).map((step) => (
                <Button
                  key={step}
                  size="sm"
                  variant="tertiary"
                  data-confirms
                  disabled={checkDocument.isPending}
                  onClick={() => checkDocument.start({ document, step })}
                >
                  {t(`detail.${step}Document`)}
                </Button>
              ))}
          </RecordRow>
        ))}
      </RecordList>
      <p className="tw:text-sm tw:text-ink-soft">{t("detail.privateDocument")}</p>
      {checkDocument.dialog}
    </Part>
  );
}
