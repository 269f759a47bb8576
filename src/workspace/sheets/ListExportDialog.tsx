/*
 * Asks whether private details go along and then saves the shown list as a file. The form's answer
 * is merged with the export that the parent passes in, sent in snake case for the current event,
 * and the reply goes straight to the download. Which rows are included is settled by the ids in
 * that export, not by this dialog.
 */
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import { saveDownload } from "@/kernel/downloads/save-file";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import type { ListExport } from "../list-export";
import { useSectionLabels } from "../useSectionLabels";
import { useWorkspace } from "../useWorkspace";

/** Downloads the rows that a list shows, with the people's contact details if they are asked for. */
export function ListExportDialog({ of: asked, onClose }: { of: ListExport; onClose: () => void }) {
  const { t, errorMessage } = useSectionLabels("eventExports");
  const { eventId } = useWorkspace();
  const download = useWrite({
    // The reply is the file itself and not a record, so it has to be read as a Blob.
    write: (wanted: ListExport & { includeSensitive: boolean }) =>
      apiClient.post<Blob>(`event/${eventId}/workspace/exports`, toSnakeCase(wanted), { responseType: "blob" }),
    // The name comes from the list: volunteers is saved as volunteers.csv.
    onSuccess: (answer) => saveDownload(answer, `${asked.list}.csv`),
    failure: errorMessage,
  });
  return (
    <FormDialog
      size="sm"
      title={t("title")}
      initialValues={{ includeSensitive: false }}
      submitLabel={t("download")}
      cancelLabel={t("cancel")}
      draftName={false}
      staysWhileSubmitting={false}
      onSubmit={(choice) => download({ ...asked, ...choice })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <p>{t("body", { count: asked.ids.length })}</p>
          <CheckboxField
            name="includeSensitive"
            label={t(asked.list === "volunteers" ? "includeEmergency" : "includeContacts")}
          />
          {values.includeSensitive && <Callout iconName="warning">{t("privateHint")}</Callout>}
        </>
      )}
    </FormDialog>
  );
}
