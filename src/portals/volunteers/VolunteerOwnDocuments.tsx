/*
 * Lists the documents that a volunteer has handed in and uploads further ones. The form only holds
 * the chosen kind: there is no submit button, and picking a file starts the upload at once with
 * the kind chosen at that moment.
 */
import { MOST_FILE_BYTES } from "@/artists/chosen-file";
import { Form } from "@/kernel/form/Form";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import type { VolunteerPage } from "@/people/volunteering-api";
import { useVolunteerPortalActions } from "./useVolunteerPortalActions";

/**
 * The first one is what the form starts with. Each is sent as it stands and also names its label
 * in the translations.
 */
const KINDS = ["photo", "background_check", "id", "qualification", "other"];

/** What somebody has handed in, and a way to add more. */
export function VolunteerOwnDocuments({ token, documents }: { token: string } & Pick<VolunteerPage, "documents">) {
  const { t } = useVolunteeringLabels();
  // Hides the browser's global document within this component; here the name means the upload
  // action.
  const { document } = useVolunteerPortalActions(token);
  // Translation keys are tried in order, so a listed document of a kind without a label of its own
  // is shown as "other".
  const kindLabel = (value: string) => t([`detail.documentKinds.${value}`, "detail.documentKinds.other"]);
  // The size is compared before the upload starts: a file of exactly MOST_FILE_BYTES still goes,
  // one byte more gives an error message and sends nothing. The empty onSubmit is there because
  // Form is used for its draft and the upload doesn't pass through it.
  return (
    <Card
      title={t("portal.documents")}
      subtitle={t("portal.documentsHint")}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <RecordList>
        {documents.map((each) => (
          <RecordRow key={each.id} title={kindLabel(each.kind)} notes={each.filename}>
            <StatusBadge status={each.status} texts="eventVolunteering:detail.documentStatus" />
          </RecordRow>
        ))}
      </RecordList>
      {/* A form for its draft: phones may drop the page while their camera is open. */}
      <Form draftName="document" initialValues={{ kind: KINDS[0]! }} onSubmit={() => {}}>
        {({ values: { kind } }) => (
          <>
            <SelectField
              name="kind"
              label={t("portal.documentKind")}
              options={KINDS.map((value) => ({ value, label: kindLabel(value) }))}
            />
            <PhotoPicker
              className="tw:self-start"
              label={t("portal.addFile")}
              accept=".pdf,.jpg,.jpeg,.png,.webp,.heic,.doc,.docx"
              busy={document.isPending}
              onFileSelect={(file) =>
                file.size > MOST_FILE_BYTES
                  ? showToast(t("errors.file_too_big"), "error")
                  : document.start({ kind, file })
              }
            />
          </>
        )}
      </Form>
    </Card>
  );
}
