import { MOST_FILE_BYTES } from "@/artists/chosen-file";
import { Form } from "@/kernel/form/Form";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import type { VolunteerPage } from "@/people/volunteering-api";
import { useVolunteerPortalActions } from "./useVolunteerPortalActions";

const KINDS = ["photo", "background_check", "id", "qualification", "other"];

/** What somebody has handed in, and a way to add more. */
export function VolunteerOwnDocuments({ token, documents }: { token: string } & Pick<VolunteerPage, "documents">) {
  const { t } = useVolunteeringLabels();
  const { document } = useVolunteerPortalActions(token);
  const kindLabel = (value: string) => t([`detail.documentKinds.${value}`, "detail.documentKinds.other"]);
  return (
    <Card
      title={t("portal.documents")}
      subtitle={t("portal.documentsHint")}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <ul className="tw:divide-y tw:divide-line tw:empty:hidden">
        {documents.map((each) => (
          <li key={each.id} className="tw:flex tw:items-center tw:justify-between tw:gap-3 tw:py-2">
            <span className="tw:min-w-0 tw:wrap-anywhere">
              {kindLabel(each.kind)}
              <span className="tw:block tw:text-sm tw:text-ink-soft">{each.filename}</span>
            </span>
            <StatusBadge status={each.status} texts="eventVolunteering:detail.documentStatus" />
          </li>
        ))}
      </ul>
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
